import { KeyValueRow } from '@nembra/design-system';
import { getIntlNumberFormatter } from '@nembra/primitives';
import { locale, strings } from '~/locales/i18n';
import type { PerpsOrderFees } from '../hooks/usePerpsOrderFees';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';

/** The rewards points that the trade earns. Only shown to members of the rewards programme. */
export function PerpsPointsRow({ fees: { estimatedPoints } }: { fees: Pick<PerpsOrderFees, 'estimatedPoints'> }) {
  if (!estimatedPoints) return null;
  return (
    <KeyValueRow
      keyLabel={strings('perps.tooltips.points.title')}
      keyEndAccessory={<PerpsInfoButton contentKey="points" />}
      value={getIntlNumberFormatter(locale).format(estimatedPoints)}
    />
  );
}
