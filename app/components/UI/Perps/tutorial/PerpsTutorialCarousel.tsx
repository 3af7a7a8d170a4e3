import {
  Button,
  FontWeight,
  layout,
  Screen,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { StackActions } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { PERPS_CONNECTION_SOURCE, PerpsConnectionManager } from '~/core/Perps';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { isVornDistribution } from '~/util/vorn';
import { getPerpsHomeNavigationTarget } from '../frame/openPerps';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { PerpsTutorialSelectorsIDs as ids } from '../testIds';
import { TutorialPicture } from './TutorialPicture';
import { getTutorialScreens } from './tutorialScreens';
import { usePerpsFirstTimeUser } from './usePerpsFirstTimeUser';

const { INTERACTION_TYPE, NAVIGATION_METHOD } = PERPS_EVENT_VALUE;
const PRESS_GUARD_MS = 100;

export type PerpsTutorialParams = { redirectScreen?: string; redirectParams?: object; isFromGTMModal?: boolean };

/** The tutorial for new users, which then opens the requested screen. */
export function PerpsTutorialCarousel() {
  const [Content] = useState(() => (isVornDistribution() ? VornPerpsTutorialRedirect : Carousel));
  return <Content />;
}

/** Skips the tutorial in this build, without marking it as completed. */
export function VornPerpsTutorialRedirect() {
  const params = useParams<PerpsTutorialParams>();
  const hasLeft = useRef(false);
  useEffect(() => {
    if (hasLeft.current) return;
    hasLeft.current = true;
    leaveTutorial(params);
  }, [params]);
  return null;
}

function leaveTutorial({ redirectScreen, redirectParams }: PerpsTutorialParams): void {
  const target = redirectScreen ? { screen: redirectScreen, params: redirectParams } : getPerpsHomeNavigationTarget();
  const hasParams = Object.keys(target.params ?? {}).length > 0;
  NavigationHolder.navigation?.dispatch(
    StackActions.replace(RouteNames.PERPS.ROOT, {
      screen: target.screen,
      ...(hasParams && { params: target.params }),
    }),
  );
}

function Carousel() {
  const tw = useTailwind();
  const colors = useThemeColors();
  const params = useParams<PerpsTutorialParams>();
  const { markTutorialCompleted } = usePerpsFirstTimeUser();
  const [screens] = useState(() => getTutorialScreens(params.isFromGTMModal !== true));
  const [width, setWidth] = useState(0);
  const [index, setIndex] = useState(0);
  const pager = useRef<ScrollView>(null);
  const report = useTutorialReports(screens, params);
  const guardedUntil = useRef(0);
  const isLast = index === screens.length - 1;

  // Connects already, so that the exchange is ready when the tutorial ends.
  useEffect(() => {
    PerpsConnectionManager.connect({ source: PERPS_CONNECTION_SOURCE.TUTORIAL_PRELOAD }).catch(() => undefined);
    return () => void PerpsConnectionManager.disconnect().catch(() => undefined);
  }, []);

  const finish = () => {
    if (isLast) report.completed(index);
    markTutorialCompleted();
    leaveTutorial(params);
  };
  const goOn = () => {
    if (Date.now() < guardedUntil.current) return;
    guardedUntil.current = Date.now() + PRESS_GUARD_MS;
    if (isLast) return finish();
    const next = index + 1;
    report.moved(index, next, NAVIGATION_METHOD.CONTINUE_BUTTON);
    if (index === 0) report.started();
    setIndex(next);
    pager.current?.scrollTo({ x: next * width });
  };
  /** Presses are reported separately, so only swipes are reported here. */
  const showPage = (next: number) => {
    if (next === index || !screens[next]) return;
    report.moved(index, next, NAVIGATION_METHOD.SWIPE);
    if (next === 1) report.started();
    setIndex(next);
  };

  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={ids.CONTAINER}
      footer={
        <>
          <Button isFullWidth onPress={goOn} testID={ids.CONTINUE_BUTTON}>
            {strings(isLast ? 'perps.tutorial.finish' : 'perps.tutorial.continue')}
          </Button>
          <Button
            variant="tertiary"
            isFullWidth
            isDisabled={isLast}
            onPress={finish}
            style={{ opacity: isLast ? 0 : 1 }}
            testID={ids.SKIP_BUTTON}
          >
            {strings('perps.tutorial.skip')}
          </Button>
        </>
      }
    >
      <View style={tw('flex-row justify-center gap-2 pb-4')} aria-hidden>
        {screens.map(({ id }, at) => (
          <View
            key={id}
            style={{
              width: 3,
              height: at === index ? 18 : 10,
              borderRadius: 1,
              backgroundColor: colors[at === index ? 'primary-default' : 'tick-default'],
            }}
          />
        ))}
      </View>
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onMomentumScrollEnd={({ nativeEvent }) =>
          width > 0 && showPage(Math.round(nativeEvent.contentOffset.x / width))
        }
        testID={ids.CAROUSEL}
      >
        {screens.map(({ id, title, description, subtitle, artboard }) => (
          <ScrollView key={id} style={{ width }} contentContainerStyle={{ paddingHorizontal: layout.gutter, gap: 8 }}>
            <Text variant={TextVariant.PageHeading} accessibilityRole="header">
              {title}
            </Text>
            <Text color={TextColor.TextAlternative}>{description}</Text>
            {subtitle ? <Text fontWeight={FontWeight.Medium}>{subtitle}</Text> : null}
            <TutorialPicture artboard={artboard} />
          </ScrollView>
        ))}
      </ScrollView>
    </Screen>
  );
}

function useTutorialReports(screens: readonly { id: string }[], { isFromGTMModal }: PerpsTutorialParams) {
  const { track } = usePerpsAnalyticsTracker();
  const openedAt = useRef(Date.now());
  const hasStarted = useRef(false);
  const source = { [PERPS_EVENT_PROPERTY.SOURCE]: isFromGTMModal ? 'gtm_modal' : 'main_action_button' };
  const send = (type: string, properties: Record<string, string | number>) =>
    track(KestlyticsEvents.PERPS_UI_INTERACTION, { [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: type, ...properties });
  return {
    moved: (from: number, to: number, method: string) =>
      send(INTERACTION_TYPE.TUTORIAL_NAVIGATION, {
        [PERPS_EVENT_PROPERTY.PREVIOUS_SCREEN]: screens[from]?.id ?? 'unknown',
        [PERPS_EVENT_PROPERTY.CURRENT_SCREEN]: screens[to]?.id ?? 'unknown',
        [PERPS_EVENT_PROPERTY.SCREEN_POSITION]: to + 1,
        [PERPS_EVENT_PROPERTY.TOTAL_SCREENS]: screens.length,
        [PERPS_EVENT_PROPERTY.NAVIGATION_METHOD]: method,
      }),
    started() {
      if (hasStarted.current) return;
      hasStarted.current = true;
      send(INTERACTION_TYPE.TUTORIAL_STARTED, source);
    },
    completed: (index: number) =>
      send(INTERACTION_TYPE.TUTORIAL_COMPLETED, {
        ...source,
        [PERPS_EVENT_PROPERTY.COMPLETION_DURATION_TUTORIAL]: Date.now() - openedAt.current,
        [PERPS_EVENT_PROPERTY.STEPS_VIEWED]: index + 1,
        [PERPS_EVENT_PROPERTY.VIEW_OCCURRENCES]: 1,
      }),
  };
}
