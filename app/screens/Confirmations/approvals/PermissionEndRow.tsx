import { strings } from '~/locales/i18n';
import { InfoRow } from '../rows/InfoRow';
import { describeEnd } from '../typedData/describeEnd';

/** The date on which an approval expires. Hidden for the many that never do. */
export function PermissionEndRow({ expiration }: { expiration?: string }) {
  if (expiration === undefined) return null;
  return (
    <InfoRow label={strings('confirm.approval.ends')}>
      {expiration === '0' ? strings('confirm.approval.ends_at_once') : describeEnd(expiration)}
    </InfoRow>
  );
}
