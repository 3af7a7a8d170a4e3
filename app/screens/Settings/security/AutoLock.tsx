import { useDispatch, useSelector } from 'react-redux';
import { setLockTime } from '~/actions/settings';
import { NEVER_LOCK } from '~/constants/lockTimes';
import { MINUTE, SECOND } from '~/constants/time';
import { strings } from '~/locales/i18n';
import { selectLockTime } from '~/selectors/settings';
import { ChoiceSetting } from '../controls/ChoiceSetting';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

const LOCK_TIMES_MS = [0, 5 * SECOND, 15 * SECOND, 30 * SECOND, MINUTE, 5 * MINUTE, 10 * MINUTE, NEVER_LOCK];

export function AutoLock() {
  const dispatch = useDispatch();
  return (
    <ChoiceSetting
      testID={ids.AUTO_LOCK_SECTION}
      title={strings('app_settings.auto_lock')}
      description={strings('app_settings.auto_lock_desc')}
      options={LOCK_TIMES_MS.map((lockTimeMs) => ({ value: String(lockTimeMs), label: describeLockTime(lockTimeMs) }))}
      value={String(useSelector(selectLockTime))}
      onChange={(value) => dispatch(setLockTime(value))}
    />
  );
}

function describeLockTime(lockTimeMs: number): string {
  if (lockTimeMs === NEVER_LOCK) return strings('app_settings.autolock_never');
  if (lockTimeMs === 0) return strings('app_settings.autolock_immediately');
  return lockTimeMs > MINUTE
    ? strings('app_settings.autolock_after_minutes', { time: lockTimeMs / MINUTE })
    : strings('app_settings.autolock_after', { time: lockTimeMs / SECOND });
}
