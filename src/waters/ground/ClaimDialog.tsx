/*
 * Explains in a dialog what claiming a fishing ground brings and how it goes, and opens the claim
 * service in a web view if the user agrees.
 */
import { Check } from 'lucide-react'
import { askQuestion } from '../../common/popups/dialogs'
import { deployment } from '../../platform/deployment'
import { openWebView } from '../../web/pages'
import styles from './ClaimDialog.module.css'

/**
 * Each text is also the React key of its list item, so no two may be the same; this holds for the
 * steps as well.
 */
const benefits = [
  '开通线上售票，提升营业额',
  '获得官方认证标识，增加可信度',
  '数据分析报告，了解经营状况',
  '平台推广支持，获得更多曝光',
]

const steps = ['提交认领申请，填写基本信息', '平台审核（1-2个工作日）', '审核通过，开通管理权限']

/** Tells a ground's owner what claiming it brings, and leads to the service. */
export async function showClaimDialog() {
  // Waits until the dialog is answered. Anything but a yes ends here, and no web view opens.
  const goesOn = await askQuestion({ title: '认领钓场', content: <Claiming />, confirm: '立即认领' })
  if (goesOn) openWebView('认领钓场', deployment.claimAddress)
}

const Claiming = () => (
  <div className={styles.claiming}>
    <ul>
      {benefits.map(benefit => (
        <li key={benefit}>
          <Check />
          {benefit}
        </li>
      ))}
    </ul>
    <h3>认领步骤</h3>
    <ol>
      {steps.map((step, index) => (
        <li key={step}>
          <b>{index + 1}</b>
          {step}
        </li>
      ))}
    </ol>
  </div>
)
