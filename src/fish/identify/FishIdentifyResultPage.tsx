/*
 * Shows what the photo was recognised as, with a strip of candidates to switch between if there
 * are several. Choosing one goes to the model, which changes the current candidate and loads its
 * detail; the page then redraws from both. Until the detail arrives, a small card made from the
 * candidate alone fills the gap, and afterwards the summary card and the tabs take over.
 */
import { Fish, Image } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { CardColumn, CardRow, PillTag, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { Photo } from '../../common/controls/PhotoTile'
import { Tabs } from '../../common/controls/Tabs'
import { absoluteImageUrl, imageUrl500 } from '../../common/imageUrl'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { openImageViewer } from '../../media/pages'
import { FishSummaryCard } from '../dictionary/FishSummaryCard'
import type { FishDetail } from '../fishDetail'
import { FishIdentifyResultModel, resultTabs } from './FishIdentifyResultModel'
import styles from './FishIdentifyResultPage.module.css'
import { resultTabBodies } from './FishIdentifyResultTabs'
import { confidenceText, type IdentifyCandidate } from './identifyCandidate'

/**
 * Candidates must hold at least one entry, as the page starts from the first.
 */
interface Props {
  photo: Blob
  /** The likeliest first. */
  candidates: IdentifyCandidate[]
}

export const FishIdentifyResultPage = observer(({ photo, candidates }: Props) => {
  // The model is made once for the page and starts with the likeliest candidate; later choices
  // live in the model and not in the props.
  const model = usePageModel(life => new FishIdentifyResultModel(life, candidates[0]!))
  const { current, detail, tab } = model
  // The name is capitalised because JSX takes a lowercase tag for an HTML element.
  const Body = resultTabBodies[tab]
  // The card of the candidate stands outside LoadView, so that name and confidence can be read
  // while loading and also after a failure. The species' own picture comes before the candidate's;
  // || is needed there and not ??, as an unknown picture is an empty string.
  return (
    <Page title="识别结果" onRefresh={detail.refresh} bare>
      <CardColumn>
        {candidates.length > 1 && <Candidates candidates={candidates} model={model} />}
        {!detail.value && <CandidateCard candidate={current} />}
        <LoadView state={detail}>
          {fish => (
            <>
              <FishSummaryCard fish={withNames(fish, current)} trailing={<Confidence candidate={current} />}>
                <Pictures photo={photo} picture={fish.fishImage || current.pic} />
              </FishSummaryCard>
              <SoftCard className={styles.tabs}>
                <Tabs tabs={resultTabs} chosen={tab} onChoose={model.show} />
              </SoftCard>
              <Body fish={fish} />
            </>
          )}
        </LoadView>
      </CardColumn>
    </Page>
  )
})

/** Fills what the server's entry of the species lacks with what came with the candidate. */
const withNames = (fish: FishDetail, { name, pic }: IdentifyCandidate): FishDetail => ({
  ...fish,
  fishName: fish.fishName || name || '识别鱼种',
  fishImage: fish.fishImage || pic,
})

/**
 * The confidence belongs to the candidate and not to the species, so it is passed the candidate
 * even where the full detail is shown.
 */
const Confidence = ({ candidate }: { candidate: IdentifyCandidate }) => (
  <PillTag>置信度 {confidenceText(candidate)}</PillTag>
)

/**
 * The whole model is passed, not just the current candidate, since a tap has to change it.
 */
interface CandidatesProps {
  candidates: IdentifyCandidate[]
  model: FishIdentifyResultModel
}

/**
 * The pressed one is found by fishId, which is also the key, so the ids must differ between
 * candidates. The rank is the position counted from 1: the first reads 候选 1. Being an observer,
 * the strip follows the choice by itself.
 */
const Candidates = observer(({ candidates, model }: CandidatesProps) => (
  <SoftCard title="候选鱼种">
    <CardRow>
      {candidates.map((candidate, i) => (
        <button
          key={candidate.fishId}
          type="button"
          className={styles.candidate}
          aria-pressed={candidate.fishId === model.current.fishId}
          onClick={() => model.select(candidate)}
        >
          <span className={styles.rank}>
            候选 {i + 1}
            <span>{confidenceText(candidate)}</span>
          </span>
          <span className={styles.picture}>
            <Photo address={imageUrl500(candidate.pic)} />
          </span>
          <b>{candidate.name || '未知鱼种'}</b>
          {candidate.scientificName && <i lang="la">{candidate.scientificName}</i>}
        </button>
      ))}
    </CardRow>
    <p className={styles.advice}>识别到多个相近结果，点击上方列表即可切换下方详情</p>
  </SoftCard>
))

/** Until more is known of the species. */
const CandidateCard = ({ candidate }: { candidate: IdentifyCandidate }) => (
  <SoftCard title={candidate.name || '识别鱼种'} trailing={<Confidence candidate={candidate} />}>
    {candidate.scientificName && <p lang="la">{candidate.scientificName}</p>}
    {candidate.classification && <p className={styles.advice}>{candidate.classification}</p>}
  </SoftCard>
)

/**
 * The viewer takes the user's photo as the Blob itself, and the species picture as an address that
 * is made absolute first. If neither the species nor the candidate has a picture, the second
 * button is left out.
 */
const Pictures = ({ photo, picture }: { photo: Blob; picture: string }) => (
  <div className={styles.pictures}>
    <button type="button" onClick={() => openImageViewer([photo])}>
      <Image />
      查看识别原图
    </button>
    {picture && (
      <button type="button" onClick={() => openImageViewer([absoluteImageUrl(picture)])}>
        <Fish />
        查看鱼图
      </button>
    )}
  </div>
)
