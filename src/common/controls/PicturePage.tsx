import shallows from '../art/shallows.svg'
import { Page, type PageProps } from './Page'

/** A page about fish, with a drawing of shallow water at its top. */
export const PicturePage = (props: PageProps) => <Page picture={shallows} {...props} />
