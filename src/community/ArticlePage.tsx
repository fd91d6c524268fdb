/*
 * Shows one article by its id. The load state fetches it and can fall back on the answer last kept
 * for that id; the title stays general until a value with a title is there.
 */
import { observer } from 'mobx-react-lite'
import { Page } from '../common/controls/Page'
import { LoadState } from '../common/loading/LoadState'
import { EmptyView, LoadView } from '../common/loading/loadStateViews'
import { usePageModel } from '../common/PageLife'
import { pushRoute } from '../navigation/stack'
import { RichText } from '../web/RichText'
import styles from './ArticlePage.module.css'
import { fetchArticle, findLastArticle } from './api'

export const ArticlePage = observer(({ articleId }: { articleId: number }) => {
  // The loader uses the id it is handed, not `articleId` from the closure, so request and subject
  // stay together.
  const article = usePageModel(
    life =>
      new LoadState(life, (signal, id) => fetchArticle(id, signal), {
        subject: articleId,
        known: findLastArticle,
      }),
  )
  return (
    <Page title={article.value?.title ?? '问题详情'} bare>
      <LoadView state={article}>
        {({ content }) =>
          content ? (
            <article className={styles.article}>
              <RichText html={content} onPath={pushRoute} />
            </article>
          ) : (
            <EmptyView text="暂无内容" />
          )
        }
      </LoadView>
    </Page>
  )
})
