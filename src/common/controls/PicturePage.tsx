import shallows from '../art/shallows.svg'
import { Page, type PageProps } from './Page'

/** A page about fish, which begins in the shallows. */
export const PicturePage = (props: PageProps) => <Page picture={shallows} {...props} />
