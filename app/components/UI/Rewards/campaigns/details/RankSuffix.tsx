import { Text, TextColor } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { formatPoints } from '../../utils/formatUtils';

/** Shows the number of participants, as in "of 2,418". */
export const RankSuffix = ({ total }: { total: number | undefined }) =>
  total ? (
    <Text color={TextColor.TextAlternative}>{strings('rewards.campaign.of_all', { count: formatPoints(total) })}</Text>
  ) : null;
