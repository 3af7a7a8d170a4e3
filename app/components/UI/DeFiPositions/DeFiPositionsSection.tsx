/*
 * Shows a few protocols on the home, under a title that opens the full list. The hook supplies the
 * rows, the status and the refresh, and the wrapper gets the loading, empty and count figures
 * derived from them.
 */
import { useNavigation } from '@react-navigation/native';
import { type HomepageSectionProps, HomepageSectionTitle, HomepageSectionWrapper } from '~/components/UI/Homepage';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { DefiEmptyState } from './list/DefiEmptyState';
import { ProtocolRow } from './list/ProtocolRow';
import { useDeFiPositions } from './useDeFiPositions';

const MOST_ROWS = 3;

/** The largest positions, on the home. Hidden when there are none. */
export function DeFiPositionsSection(section: HomepageSectionProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { isEnabled, status, protocols, refresh } = useDeFiPositions();
  // Takes the first three in the order the hook gives, without sorting here. With five protocols,
  // the last two appear only in the full list.
  const shown = protocols.slice(0, MOST_ROWS);
  const isUnavailable = status === 'unavailable';

  // Without rows, `enabled` is true only if the service is unavailable. That is why the empty
  // state below can set `isUnavailable` without checking the status.
  return (
    <HomepageSectionWrapper
      {...section}
      enabled={isEnabled && (shown.length > 0 || isUnavailable)}
      viewed
      refresh={refresh}
      isLoading={status === 'loading'}
      isEmpty={shown.length === 0}
      itemCount={shown.length}
      analyticsName="defi"
    >
      <HomepageSectionTitle
        name="defi"
        title={strings('homepage.sections.defi')}
        onPress={() => navigate(RouteNames.WALLET.DEFI_FULL_VIEW)}
      />
      {shown.length === 0 ? <DefiEmptyState isUnavailable onRetry={refresh} /> : null}
      {shown.map((protocol) => (
        <ProtocolRow key={protocol.groupId} protocol={protocol} />
      ))}
    </HomepageSectionWrapper>
  );
}
