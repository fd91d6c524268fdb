/*
 * Draws the layer panel as a column of cards: base maps, road and centre switches, then data
 * layers, with a reset at both top and bottom. Values are read directly from the shared `baseMaps`
 * and `dataLayers`, so a change made elsewhere shows here too. Simple switches write back to those
 * stores, while actions that need a question, a sign-in or a page go through the model.
 */
import { Crosshair, Fish, Layers, RotateCcw, Route } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { CardColumn, SectionHeading, SoftCard } from '../../common/controls/cards'
import { IconLabel } from '../../common/controls/IconLabel'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { SwitchRow } from '../../common/controls/SwitchRow'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import { baseMaps } from '../../map/BaseMaps'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import { BaseMapGrid } from './BaseMapGrid'
import { DataLayerList } from './DataLayerList'
import { LayersPanelModel } from './LayersPanelModel'
import styles from './LayersPanelPage.module.css'

export const LayersPanelPage = observer(() => {
  // The model gets the life of this page, by which it can tell after a wait whether the panel is
  // still open.
  const model = usePageModel(life => new LayersPanelModel(life))
  // Shared by the header action and the wide button, so both ask the same question before anything
  // is reset.
  const restore = () => void model.restoreDefaults()
  return (
    <Page title="图层管理" actions={<HeaderAction label="恢复默认" onClick={restore} />} bare>
      <CardColumn>
        <header className={styles.summary}>
          <Layers />
          <div>
            <h2>图层显示控制</h2>
            <p>统一管理底图、路网与业务图层显示状态</p>
          </div>
        </header>
        <Section title="底图" subtitle="点击切换，长按可编辑或删除；可添加自定义底图">
          <BaseMapGrid model={model} />
        </Section>
        <Section title="路网与中心标识" subtitle="控制路网和中心十字星显示">
          <MapSwitches model={model} />
        </Section>
        <Section title="地图图层" subtitle="按类别控制业务图层显示">
          <DataLayerList model={model} />
        </Section>
        <WideButton look="outlined" onClick={restore}>
          <IconLabel icon={<RotateCcw />}>恢复默认设置</IconLabel>
        </WideButton>
      </CardColumn>
    </Page>
  )
})

/**
 * Needs no observer: it reads no store, only its props.
 */
const Section = ({ title, subtitle, children }: { title: string; subtitle: string; children: ReactNode }) => (
  <section>
    <SectionHeading title={title} subtitle={subtitle} />
    <SoftCard>{children}</SoftCard>
  </section>
)

/**
 * Checks for access first, so the sign-in hint wins even while `showBanZones` is true. Being
 * called during the render of `MapSwitches`, its reads are tracked there although it is a plain
 * function.
 */
function banZonesHint() {
  if (!dataLayers.hasBanZones) return '登录后显示'
  return dataLayers.showBanZones ? '展示禁钓区范围和标签' : '已隐藏，可随时重新开启'
}

/**
 * An observer of its own, so flipping a switch redraws these rows and not the whole page.
 */
const MapSwitches = observer(({ model }: { model: LayersPanelModel }) => {
  // Shown only while the road network is on. On without fitting roads gives 暂无匹配路网; off, the row
  // explains the switch instead.
  const roads = baseMaps.fittingRoads ? `当前：${baseMaps.fittingRoads.name}` : '暂无匹配路网'
  return (
    <>
      <SwitchRow
        icon={<Route />}
        title="显示路网图层"
        subtitle={baseMaps.showRoadNetwork ? roads : '关闭后仅显示底图，不叠加路网'}
        checked={baseMaps.showRoadNetwork}
        onChange={shown => baseMaps.setShowRoadNetwork(shown)}
      />
      <SwitchRow
        icon={<Crosshair />}
        title="显示中心十字星"
        subtitle="用于辅助定位当前地图中心点"
        checked={baseMaps.showCenterCross}
        onChange={shown => baseMaps.setShowCenterCross(shown)}
      />
      <SwitchRow
        icon={<Fish />}
        title="显示禁钓区图层"
        subtitle={banZonesHint()}
        checked={dataLayers.showBanZones}
        onChange={shown => void model.showBanZones(shown)}
      />
    </>
  )
})
