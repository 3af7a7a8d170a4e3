import { strings } from '~/locales/i18n';
import { InfoRow } from '../rows/InfoRow';
import { describeEnd } from '../typedData/describeEnd';

/** When a permission ends by itself. Most never do, and then there is nothing to say. */
export function PermissionEndRow({ expiration }: { expiration?: string }) {
  if (expiration === undefined) return null;
  return (
    <InfoRow label={strings('confirm.approval.ends')}>
      {expiration === '0' ? strings('confirm.approval.ends_at_once') : describeEnd(expiration)}
    </InfoRow>
  );
}
