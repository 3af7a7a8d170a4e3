/*
 * Asks the user to confirm linking the card to the money account, or unlinking it, and carries out
 * the change. Each sheet closes first and then passes its work to one shared runner. The runner
 * keeps the current change in a module variable, so it outlives the sheet and lets only one change
 * run at a time, whichever sheet began it. Progress, success and failure are told in toasts, since
 * no sheet is open by then.
 */
import { CardEntryPoint } from '@nembra/card-controller';
import {
  type BottomSheetRef,
  Button,
  dismissToast,
  Text,
  TextColor,
  ToastSeverity,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { ToastVariants, toastRef } from '~/component-library/components/Toast';
import { linkMoneyAccountCard, type MoneyAccountCardLink, unlinkMoneyAccountCard } from '~/components/UI/MoneyAccount';
import { KestlyticsEvents } from '~/core/Analytics';
import { type ApprovalSteps, describeWaitingApproval, UserCancelledError } from '~/core/Card';
import { strings, type TextKey } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardActiveProviderId, selectCardHomeData } from '~/selectors/cardController';
import { useAnalytics } from '~/util/analytics';
import { CardActions, CardScreens, withCardProvider } from '~/util/card';
import { AppLogger } from '~/util/logger';
import { moneyFormatUsd } from '~/util/money';
import { useParams } from '~/util/navigation/navUtils';
import { tellWhileWaiting } from '~/util/tellWhileWaiting';
import { useReduceMotionState } from '../onboarding/useReduceMotion';
import { MoneyLinkCardSheetTestIds as linkIds, MoneyUnlinkCardSheetTestIds as unlinkIds } from '../testIds';
import { MoneySheetEntranceStep } from './entrance';
import { MoneyCardFlipAnimation } from './MoneyCardFlipAnimation';
import { MoneySheetEntrance } from './MoneySheetEntrance';
import { resolveMoneySheetEntrancePhase } from './resolveMoneySheetEntrancePhase';

const { CARD } = RouteNames;
/** In kUSD. The user can change it later in the card's spending limit. */
const CARD_LIMIT = '1000';

/** The text about the change that is being made. */
let underWay: TextKey | undefined;

type Texts = { doing: TextKey; failed: TextKey };

/** Runs after the sheet has closed, because the approval opens above everything and waits for the chain. */
async function run<Result>(
  work: (steps: ApprovalSteps) => Promise<Result>,
  tellDone: (result: Result) => void,
  { doing, failed }: Texts,
): Promise<void> {
  // A second request starts no work. It only tells the user what is being waited for: the open
  // approval if there is one, otherwise the change under way.
  if (underWay) {
    toast({ title: describeWaitingApproval() ?? strings(underWay) });
    return;
  }
  // Nothing is awaited between the check above and this line, so two quick requests can't both get
  // through.
  underWay = doing;
  // Shows the progress text while the promise is pending. A rejection is swallowed here because
  // the same failure reaches the `catch` below through `working`.
  const tell = (wait: Promise<unknown>) => void tellWhileWaiting(wait, strings(doing)).catch(() => undefined);
  let onAsk: (() => void) | undefined;
  // A promise runs its function at once, so `onAsk` is set before it is handed to `work`.
  const asked = new Promise<void>((resolve) => {
    onAsk = resolve;
  });
  try {
    // The progress text comes in two parts: from the start until the approval is asked for, and
    // again from `onSent` until the work ends. `onSent` reads `working`, so `work` may call it
    // only after it has returned its promise.
    const working: Promise<Result> = work({ onAsk, onSent: () => tell(working) });
    // The message must not cover the page that asks for the approval.
    tell(Promise.race([asked, working]));
    tellDone(await working);
  } catch (error) {
    // Cancelling is the user's own choice, so it is neither logged nor shown as an error. The
    // `finally` block still runs after this return.
    if (error instanceof UserCancelledError) return;
    AppLogger.error(error, 'The link between the card and the money account could not be changed');
    toast({ title: describeWaitingApproval() ?? strings(failed), severity: ToastSeverity.Danger });
  } finally {
    // Runs after success, failure and cancellation alike. If the text stayed set, every later
    // attempt would end at the check at the top until the app restarts.
    underWay = undefined;
  }
}

const tellDone = (text: TextKey) => toast({ title: strings(text), severity: ToastSeverity.Success });

/**
 * A first link needs only a confirmation. For a later one the message also has a button to the
 * asset selection, where the user can choose the order.
 */
function tellLinked({ isFirst }: MoneyAccountCardLink): void {
  if (isFirst) {
    tellDone('money.card_link.linked');
    return;
  }
  toastRef.current?.showToast({
    variant: ToastVariants.Plain,
    labelOptions: [{ label: strings('money.card_link.linked_too') }],
    linkButtonOptions: {
      label: strings('money.card_link.choose_order'),
      onPress: () => {
        dismissToast();
        // The sheet opens above the card's home.
        const order = { screen: CARD.MODALS.ID, initial: false, params: { screen: CARD.MODALS.ASSET_SELECTION } };
        // With `initial: false` React Navigation keeps the first screen of the nested navigator
        // underneath, so there is something to go back to.
        NavigationHolder.navigation?.navigate(CARD.ROOT, order as never);
      },
    },
  });
}

/** Shows the amount that the card may spend before the user allows it. */
export function MoneyLinkCardSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const report = useLinkReport();
  // An unknown setting is passed on as null, the value for which the entrance holds and the flip
  // animation leaves its space empty. Once it is known, both follow the same setting.
  const reduceMotionState = useReduceMotionState() ?? null;
  const phase = resolveMoneySheetEntrancePhase({ reduceMotionState, isActive: true });
  // The limit requested here is the same constant that the description shows, so the user agrees
  // to the amount that is really asked for.
  const link = () =>
    void run((steps) => linkMoneyAccountCard({ limit: CARD_LIMIT, ...steps }), tellLinked, {
      doing: 'money.card_link.linking',
      failed: 'money.card_link.link_failed',
    });
  return (
    <TitledSheet
      ref={sheet}
      title={strings('money.card_link.title')}
      titleProps={{ testID: linkIds.TITLE }}
      closeButtonProps={{ testID: linkIds.CLOSE_BUTTON }}
      goBack={goBack}
      onClose={(isForLink) => {
        // Confirming closes the sheet too but has already reported its own click, so only the
        // other ways of closing are reported here.
        if (!isForLink) report(CardActions.MONEY_LINK_CARD_SHEET_CLOSE_BUTTON);
      }}
      testID={linkIds.CONTAINER}
      footer={
        <MoneySheetEntrance step={MoneySheetEntranceStep.Footer} phase={phase}>
          <Button
            size="lg"
            isFullWidth
            onPress={() => {
              // Reported on the press, before anything is signed, so the event counts intentions
              // and not successful links.
              report(CardActions.MONEY_LINK_CARD_SHEET_CONFIRM_BUTTON);
              sheet.current?.onCloseBottomSheet(link);
            }}
            testID={linkIds.CTA_BUTTON}
          >
            {strings('money.card_section.link_button')}
          </Button>
        </MoneySheetEntrance>
      }
    >
      <MoneySheetEntrance step={MoneySheetEntranceStep.Illustration} phase={phase}>
        <View style={tw('items-center pb-6')} testID={linkIds.ILLUSTRATION}>
          <MoneyCardFlipAnimation isStill={reduceMotionState} />
        </View>
      </MoneySheetEntrance>
      <MoneySheetEntrance step={MoneySheetEntranceStep.Description} phase={phase}>
        <Text color={TextColor.TextAlternative} testID={linkIds.DESCRIPTION}>
          {strings('money.card_link.description', { limit: moneyFormatUsd(new BigNumber(CARD_LIMIT)) })}
        </Text>
      </MoneySheetEntrance>
    </TitledSheet>
  );
}

/**
 * Returns a function that reports a click in the link sheet. Besides the action, the event says
 * where the user came from, taken from the route parameters, and the type of card, which is
 * undefined while the card's home data is absent.
 */
function useLinkReport() {
  const { entrypoint } = useParams<{ entrypoint?: string }>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const providerId = useSelector(selectCardActiveProviderId);
  const cardType = useSelector(selectCardHomeData)?.card?.type;
  return (action: string) => {
    const properties = withCardProvider(providerId, {
      screen: CardScreens.MONEY_LINK_CARD_SHEET,
      entrypoint: CardEntryPoint.MONEY_LINK_CARD_SHEET,
      origin_entrypoint: entrypoint,
      action,
      card_type: cardType,
    });
    trackEvent(createEventBuilder(KestlyticsEvents.CARD_BUTTON_CLICKED).addProperties(properties).build());
  };
}

export function MoneyUnlinkCardSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  // `run` hands the approval steps straight to `unlinkMoneyAccountCard`. Its result is ignored,
  // because unlinking has a single success message, unlike linking.
  const unlink = () =>
    void run(unlinkMoneyAccountCard, () => tellDone('money.card_link.unlinked'), {
      doing: 'money.card_link.unlinking',
      failed: 'money.card_link.unlink_failed',
    });
  // Keeping the link is the prominent choice and closes the sheet without a callback, so nothing
  // changes. Only the secondary button passes `unlink`, which then runs after the sheet has
  // closed.
  return (
    <TitledSheet
      ref={sheet}
      title={strings('money.card_link.unlink_title')}
      titleProps={{ testID: unlinkIds.TITLE }}
      closeButtonProps={{ testID: unlinkIds.CLOSE_BUTTON }}
      goBack={goBack}
      testID={unlinkIds.CONTAINER}
      footer={
        <View style={tw('gap-3')}>
          <Button
            size="lg"
            isFullWidth
            onPress={() => sheet.current?.onCloseBottomSheet()}
            testID={unlinkIds.KEEP_LINKED_BUTTON}
          >
            {strings('money.card_link.keep')}
          </Button>
          <Button
            size="lg"
            isFullWidth
            variant="secondary"
            onPress={() => sheet.current?.onCloseBottomSheet(unlink)}
            testID={unlinkIds.UNLINK_ACCOUNT_BUTTON}
          >
            {strings('money.card_link.unlink')}
          </Button>
        </View>
      }
    >
      <Text color={TextColor.TextAlternative} testID={unlinkIds.DESCRIPTION}>
        {strings('money.card_link.unlink_description')}
      </Text>
    </TitledSheet>
  );
}
