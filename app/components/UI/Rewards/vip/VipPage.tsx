/*
 * Frames a dashboard page: the welcome screen until the member accepts it, then the figures.
 * Acceptance is a flag in the rewards slice, kept per subscription, so accepting navigates
 * nowhere; the dispatch changes the flag, and the selector swaps the screen. The type parameter
 * ties the dashboard hook to the component that draws its result.
 */
import { Screen, Skeleton, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { acceptVipRefereeSplash, acceptVipSplash } from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { SectionFailure } from '../dashboard/sections';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { ForcedDarkThemeProvider } from './ForcedDarkThemeProvider';
import type { LoadedDashboard } from './useVipDashboard';
import { VipSplash } from './VipSplash';

/** Stores that the member has seen the welcome screen. */
const ACCEPT = { vipSplashAccepted: acceptVipSplash, vipRefereeSplashAccepted: acceptVipRefereeSplash };

type VipPageProps<Dashboard> = {
  title: string;
  splash: { title: string; description: string; field: keyof typeof ACCEPT };
  pageType: string;
  /** The prefix of the test ids. */
  testID: string;
  /**
   * Called as a hook by Figures, so a caller has to pass the same function on each render.
   */
  useDashboard(): LoadedDashboard<Dashboard>;
  Content: ComponentType<{ dashboard: Dashboard }>;
};

/**
 * A dark page with the figures of a VIP, or of a member whom a VIP has referred. Each member sees its welcome screen
 * once.
 */
export function VipPage<Dashboard>({ splash, ...page }: VipPageProps<Dashboard>) {
  const dispatch = useDispatch();
  const subscriptionId = useSelector(selectRewardsSubscriptionId) ?? '';
  // A member without an entry yields undefined, which counts as not accepted. The same field name
  // picks the flag here and the action in ACCEPT, so the two belong together.
  const isAccepted = useSelector(({ rewards }: RootState) => rewards[splash.field][subscriptionId] === true);
  return (
    <ForcedDarkThemeProvider>
      {isAccepted ? (
        <Figures {...page} />
      ) : (
        <VipSplash
          title={splash.title}
          description={splash.description}
          onAccept={() => dispatch(ACCEPT[splash.field](subscriptionId))}
          testID={`${page.testID}-splash`}
        />
      )}
    </ForcedDarkThemeProvider>
  );
}

/**
 * A separate component, so that the dashboard is loaded and the page view tracked only after the
 * welcome screen has been accepted.
 */
function Figures<Dashboard>({
  title,
  pageType,
  testID,
  useDashboard,
  Content,
}: Omit<VipPageProps<Dashboard>, 'splash'>) {
  const { goBack } = useNavigation();
  const { dashboard, hasError, isLoading, refetch } = useDashboard();
  useTrackRewardsPageView({ page_type: pageType });
  // The order matters: a dashboard that is already there wins, so a refresh that is running or has
  // failed does not take the figures away. The last text is for a load that ended without a
  // dashboard.
  return (
    <Screen title={title} onBack={goBack} testID={`${testID}-view`}>
      {dashboard ? (
        <Content dashboard={dashboard} />
      ) : hasError ? (
        <SectionFailure onRetry={refetch} />
      ) : isLoading ? (
        <Skeleton height={64} />
      ) : (
        <Text color={TextColor.TextAlternative}>{strings('rewards.vip.none')}</Text>
      )}
    </Screen>
  );
}
