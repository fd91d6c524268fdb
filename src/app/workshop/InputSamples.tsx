/*
 * Shows the controls that take input, in their usual, disabled and waiting states. Text, method
 * and tab are held here and passed down with their setters, so these controls answer to a tap or a
 * key as on a real page. The switches and checkboxes get no handler.
 */
import { Checkbox, Switch } from 'antd-mobile'
import { Search } from 'lucide-react'
import { useState } from 'react'
import { AppTextField } from '../../common/controls/AppTextField'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { WideButton } from '../../common/controls/WideButton'
import { StarRating } from '../../waters/StarRating'
import type { MainTab } from '../main/mainTabs'
import { TabBar } from '../main/TabBar'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

/**
 * Each name is the key, the label and the value compared with `method`. The first state of
 * `method` must be among them, or no chip starts as chosen.
 */
const methods = ['台钓', '路亚', '海钓', '筏钓']

export function InputSamples() {
  const [method, setMethod] = useState('台钓')
  const [text, setText] = useState('')
  // The type is named because `useState('map')` alone would infer any string, which does not fit
  // `MainTab`.
  const [tab, setTab] = useState<MainTab>('map')
  // Spread first into all four fields, so that what follows can override it: the disabled one puts
  // its own fixed text over `value`. The other three share one text, and typing in one changes
  // them all.
  const field = { value: text, onChanged: setText, className: styles.wide }
  // The ratings 2.5 and 4.2 show stars that are partly filled, between the ends 0 and 5.
  return (
    <>
      <Sample name="AppTextField">
        <AppTextField
          {...field}
          hintText="搜索水域、钓点"
          leading={<Search size={18} />}
          inputMode="search"
        />
        <AppTextField {...field} value="不可修改" disabled />
        <AppTextField {...field} hintText="最多 20 个字" maxLength={20} showCounter />
        <AppTextField {...field} hintText="写下您的想法" multiline maxLength={200} showCounter />
      </Sample>
      <Sample name="WideButton">
        <WideButton>确定</WideButton>
        <WideButton waiting>还差一步</WideButton>
        <WideButton disabled>不可用</WideButton>
        <WideButton look="outlined">取消</WideButton>
        <WideButton look="danger">删除</WideButton>
      </Sample>
      <Sample name="ChoiceChip">
        <ChoiceChips>
          {methods.map(each => (
            <ChoiceChip key={each} chosen={each === method} onChoose={() => setMethod(each)}>
              {each}
            </ChoiceChip>
          ))}
        </ChoiceChips>
      </Sample>
      <Sample name="StarRating">
        {[0, 2.5, 4.2, 5].map(rating => (
          <StarRating key={rating} rating={rating} />
        ))}
      </Sample>
      <Sample name="Switch, Checkbox">
        <Switch defaultChecked />
        <Switch />
        <Switch disabled />
        <Switch disabled checked />
        <Checkbox defaultChecked>已选</Checkbox>
        <Checkbox>未选</Checkbox>
      </Sample>
      <Sample name="TabBar">
        <div className={styles.tabs}>
          <TabBar current={tab} onTap={setTab} />
        </div>
      </Sample>
    </>
  )
}
