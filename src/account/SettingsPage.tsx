/*
 * Shows the settings as groups of rows: text size, agreements and information, and the account for
 * those who are signed in. Tapping the size row only raises a local flag that opens a sheet; the
 * choice goes to userSettings. The components that read the session or userSettings are observers,
 * so subtitles, tick and account rows follow the stores without any state being passed around.
 */
import { Check, CircleUserRound, FileText, Info, LogOut, ShieldCheck, Type, UserX } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { SectionHeading } from '../common/controls/cards'
import { Page } from '../common/controls/Page'
import { BottomSheet } from '../common/popups/BottomSheet'
import styles from '../common/popups/options.module.css'
import { goTo, pushRoute } from '../navigation/stack'
import { useAppVersion } from '../net/appInfo'
import { session } from '../store/session'
import { userSettings } from '../store/userSettings'
import { confirmSignOut } from './confirmSignOut'
import { openPrivacyPolicy, openUserAgreement } from './legal'
import { SettingsCard, SettingsRow } from './SettingsRows'

export const SettingsPage = observer(() => {
  const [choosingSize, setChoosingSize] = useState(false)
  const { fontSizeScale } = userSettings.current
  return (
    <Page title="设置">
      <SectionHeading title="通用" />
      <SettingsCard>
        <SettingsRow
          icon={Type}
          title="字体大小"
          subtitle={sizeName(fontSizeScale)}
          onTap={() => setChoosingSize(true)}
        />
      </SettingsCard>
      <SectionHeading title="协议与信息" />
      <SettingsCard>
        <SettingsRow icon={FileText} title="用户协议" subtitle="查看服务协议内容" onTap={openUserAgreement} />
        <SettingsRow
          icon={ShieldCheck}
          title="隐私政策"
          subtitle="查看隐私保护说明"
          onTap={openPrivacyPolicy}
        />
        <AboutRow />
      </SettingsCard>
      {session.signedIn && <AccountRows />}
      <BottomSheet visible={choosingSize} onClose={() => setChoosingSize(false)} title="字体大小">
        <SizeOptions onChosen={() => setChoosingSize(false)} />
      </BottomSheet>
    </Page>
  )
})

/**
 * The limits lie between the sizes on offer, so 1 gives 标准, 1.2 gives 大 and 1.5 gives 超大. A scale
 * in between gets a name, too: 1.3 is 大.
 */
const sizeName = (scale: number) => (scale >= 1.45 ? '超大' : scale >= 1.15 ? '大' : '标准')

/**
 * The tick allows a difference below 0.001 instead of asking for equality, so rounding in a stored
 * scale does no harm. A scale of 1.3 would tick none of the three.
 */
const SizeOptions = observer(({ onChosen }: { onChosen: () => void }) => (
  <>
    {[1, 1.2, 1.5].map(scale => (
      <button
        key={scale}
        type="button"
        className={styles.option}
        onClick={() => {
          // Takes effect at once, with no separate step to confirm; closing the sheet without a
          // tap leaves the scale as it was.
          userSettings.change({ fontSizeScale: scale })
          onChosen()
        }}
      >
        {sizeName(scale)} ({scale.toFixed(1)}x)
        {Math.abs(scale - userSettings.current.fontSizeScale) < 0.001 && <Check />}
      </button>
    ))}
  </>
))

/**
 * Being a component of its own, it keeps redraws caused by useAppVersion to this row.
 */
function AboutRow() {
  const { version, build } = useAppVersion()
  const subtitle = `版本 ${version} (${build})`
  return <SettingsRow icon={Info} title="关于我们" subtitle={subtitle} onTap={() => pushRoute('/about')} />
}

/**
 * Mounted only while somebody is signed in. Without a nickname the first row invites the user to
 * add one instead of showing an empty name.
 */
const AccountRows = observer(() => {
  const nickName = session.user?.nickName
  const signOut = async () => {
    // Whoever declines stays on this page.
    if (await confirmSignOut()) goTo('/login')
  }
  return (
    <>
      <SectionHeading title="账号" />
      <SettingsCard>
        <SettingsRow
          icon={CircleUserRound}
          title="个人信息"
          subtitle={nickName ? `当前昵称：${nickName}` : '修改头像和昵称'}
          onTap={() => pushRoute('/edit-profile')}
        />
        <SettingsRow icon={LogOut} title="退出登录" subtitle="退出当前账号" destructive onTap={signOut} />
        <SettingsRow
          icon={UserX}
          title="注销账号"
          subtitle="永久删除账号与数据"
          destructive
          onTap={() => pushRoute('/destroy-account')}
        />
      </SettingsCard>
    </>
  )
})
