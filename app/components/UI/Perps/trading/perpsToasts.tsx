/*
 * Builds and shows the toasts for perps operations. Each builder combines one of four base styles
 * with a translated title and an optional second line, and returns plain options without showing
 * anything. `showPerpsToast` displays such options, while `showPerpsFailure` first turns an error
 * into a readable reason and decides whether the operation's own title may be used. Two kinds of
 * toast carry a link that navigates from outside React, so they rely on the global navigation and
 * toast references and check the lock when pressed.
 */
import {
  formatPerpsFiat,
  getPerpsDisplaySymbol,
  PERPS_ERROR_CODES,
  type PerpsPosition,
} from '@nembra/perps-controller';
import type { ReactNode } from 'react';
import { type ToastLabel, type ToastOptions, ToastVariants, toastRef } from '~/component-library/components/Toast';
import { ActivityTypeFilter, navigateToTransactionDetails, PerpsActivityFilter } from '~/components/UI/Activity';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';
import { formatPercentage, handlePerpsError, matchApiErrorPattern } from '~/util/perps';
import { formatDurationForDisplay } from '../markets/marketRules';
import { getReturnAt } from '../maths/tpsl';
import { describeCoins } from '../orders/describeCoins';

const SUCCESS = {
  variant: ToastVariants.Icon,
  iconName: 'Check',
  iconColor: 'success-default',
  hapticsType: 'success',
  hasNoTimeout: false,
} as const;
/**
 * Written out rather than spread from `SUCCESS`, so that it has neither a haptic nor an icon
 * colour: nothing has been decided yet.
 */
const IN_PROGRESS = {
  variant: ToastVariants.Icon,
  iconName: 'Clock',
  hasNoTimeout: false,
} as const;
/**
 * The spread comes first, so the later fields replace those of `SUCCESS` and only the variant and
 * the timeout are shared.
 */
const WARNING = { ...SUCCESS, iconName: 'Warning', iconColor: 'warning-default', hapticsType: 'warning' } as const;
const FAILURE = { ...SUCCESS, iconName: 'CircleX', iconColor: 'error-default', hapticsType: 'error' } as const;

type Base = typeof SUCCESS | typeof IN_PROGRESS | typeof WARNING | typeof FAILURE;

/** A toast's title and an optional second line. */
export const getPerpsToastLabels = (title: string, secondLine?: ReactNode): ToastLabel[] => [
  { label: title, isBold: true },
  ...(secondLine ? [{ label: '\n' }, { label: secondLine }] : []),
];

const build = (base: Base, title: string, secondLine?: ReactNode): ToastOptions => ({
  ...base,
  labelOptions: getPerpsToastLabels(title, secondLine),
});

/**
 * Amounts are decimal strings and can be signed. The fields are optional because callers may not
 * know them all.
 */
type TradedSize = { direction?: string; amount?: string; symbol?: string };

/** Empty unless all values are known. */
function describeSize({ direction, amount, symbol }: TradedSize) {
  // The size 0 stands for a whole position.
  if (!direction || !Number(amount) || !symbol) return undefined;
  // The direction already tells the side, so the sign is dropped: "short" with "-0.5" becomes
  // "Short" and 0.5.
  return {
    direction: capitalize(direction),
    amount: Math.abs(Number(amount)),
    assetSymbol: getPerpsDisplaySymbol(symbol),
  };
}

/**
 * Falls back to a general sentence if a value is missing or the amount is "0", so that no text
 * with gaps or a size of zero appears.
 */
function describeClosing(size: TradedSize): string {
  const parts = describeSize(size);
  return parts
    ? strings('perps.close_position.closing_position_subtitle', parts)
    : strings('perps.close_position.your_funds_will_be_available_momentarily');
}

/** Names the return if it is known at which price the position was closed. */
const buildClosed = (title: string, position: PerpsPosition, price: number | undefined): ToastOptions =>
  price
    ? {
        ...build(
          SUCCESS,
          title,
          `${strings('perps.close_position.your_pnl_is')} ${formatPercentage(getReturnAt(price, position))}`,
        ),
        closeButtonOptions: pnlHeroCardShareButton(position, price),
      }
    : build(SUCCESS, title);

/**
 * The ID is fixed when the toast is built, but the lock and the navigation are checked on press,
 * because both can change while the toast is visible.
 */
const goToActivityButton = (transactionId: string): ToastOptions['closeButtonOptions'] => ({
  variant: 'Link',
  label: strings('perps.deposit.view'),
  onPress() {
    // The toast stays for a moment after a lock, when opening the details would close the lock screen.
    if (!EngineHolder.isUnlocked || !NavigationHolder.navigation) return;
    toastRef.current?.closeToast();
    navigateToTransactionDetails(NavigationHolder.navigation, {
      transactionId,
      initialTypeFilter: ActivityTypeFilter.Perps,
      initialPerpsFilter: PerpsActivityFilter.Deposits,
    });
  },
});

/**
 * Receives the same position and price from which the toast computed its return, so the shared
 * card does not depend on the position still being open. The lock is checked on press, as in
 * `goToActivityButton`.
 */
const pnlHeroCardShareButton = (position: PerpsPosition, price: number): ToastOptions['closeButtonOptions'] => ({
  variant: 'Link',
  label: strings('perps.hero_card.share'),
  onPress() {
    if (!EngineHolder.isUnlocked || !NavigationHolder.navigation) return;
    toastRef.current?.closeToast();
    openInMain(NavigationHolder.navigation, { screen: RouteNames.PERPS.HERO_CARD, params: { position, price } });
  },
});

/**
 * Changes the first letter only, so callers that want "LIMIT" shown as "Limit" must lower the text
 * first. An empty text stays empty.
 */
const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** The toasts of the perps screens, by topic. */
export const PerpsToastOptions = {
  accountManagement: {
    deposit: {
      // A missing amount and the exact text "0" lead to the general sentence instead of a
      // formatted sum.
      success: (amount?: string) =>
        build(
          SUCCESS,
          strings('perps.deposit.success_toast'),
          amount && amount !== '0'
            ? strings('perps.deposit.success_message', { amount: formatPerpsFiat(amount) })
            : strings('perps.deposit.funds_are_ready_to_trade'),
        ),
      /** Shows a link to the payment if it takes long. */
      inProgress: (processingTimeSeconds: number, transactionId: string): ToastOptions => ({
        ...build(
          IN_PROGRESS,
          strings('perps.deposit.in_progress'),
          processingTimeSeconds > 0
            ? strings('perps.deposit.estimated_processing_time', {
                time: formatDurationForDisplay(processingTimeSeconds),
              })
            : strings('perps.deposit.funds_available_momentarily'),
        ),
        ...(processingTimeSeconds > 0 && { closeButtonOptions: goToActivityButton(transactionId) }),
      }),
      // Takes just the reason, which is the shape `showPerpsFailure` expects of its `getToast`.
      // The other failure builders with one `reason` parameter fit there too.
      failed: (reason: string) => build(FAILURE, strings('perps.deposit.failed'), reason),
    },
    oneClickTrade: {
      // A getter, so the texts are looked up at each access. A plain property would translate them
      // once, when the module loads, and keep that language.
      get txCreationFailed() {
        return build(FAILURE, strings('perps.order.failed'), strings('perps.deposit.not_begun'));
      },
      /** The deposit has arrived and its order was placed. */
      orderPlaced: (amount: string) =>
        build(SUCCESS, strings('perps.order.placed'), strings('perps.deposit.paid_for_order', { amount })),
      /** The deposit has arrived but its order was not placed. */
      orderDropped: (amount: string, reason: string) =>
        build(WARNING, strings('perps.deposit.order_dropped', { amount }), reason),
    },
    withdrawal: {
      // Also a getter, to translate on access rather than on load.
      get withdrawalInProgress() {
        return build(
          IN_PROGRESS,
          strings('perps.withdrawal.in_progress'),
          strings('perps.withdrawal.in_progress_text'),
        );
      },
      // The amount is inserted as given, whereas `deposit.success` formats its own, so the caller
      // must pass a text that is ready for display.
      withdrawalArrived: (amount: string) =>
        build(SUCCESS, strings('perps.withdrawal.arrived'), strings('perps.withdrawal.arrived_text', { amount })),
      /** The arrival could not be checked on chain. */
      withdrawalLeft: (amount: string) =>
        build(SUCCESS, strings('perps.withdrawal.left'), strings('perps.withdrawal.left_text', { amount })),
      withdrawalFailed: (reason: string) => build(FAILURE, strings('perps.withdrawal.failed'), reason),
    },
  },
  orderManagement: {
    /** The order was filled, completely or partly. */
    orderFilled: ({
      direction,
      filled,
      asked,
      symbol,
    }: {
      direction: string;
      filled: string;
      /**
       * The sizes are compared as numbers, so "0.5" and "0.50" count as a complete fill. With
       * "0.3" filled of "0.5" asked, the toast becomes a warning that names both sizes.
       */
      asked: string;
      symbol: string;
    }) =>
      Number(filled) < Number(asked)
        ? build(
            WARNING,
            strings('perps.order.filled_in_part'),
            strings('perps.order.filled_part', {
              filled: describeCoins(filled, symbol),
              asked: describeCoins(asked, symbol),
            }),
          )
        : build(
            SUCCESS,
            strings('perps.order.filled'),
            strings('perps.order.order_placement_subtitle', describeSize({ direction, amount: filled, symbol })),
          ),
    /** The order waits in the book. */
    orderPlaced: (size: TradedSize) =>
      build(
        SUCCESS,
        strings('perps.order.placed'),
        strings('perps.order.order_placement_subtitle', describeSize(size)),
      ),
    /** The order was placed, but a part of it failed, such as its stop loss. */
    orderPlacedWithWarning: (warning: string) => build(WARNING, strings('perps.order.placed_without_exits'), warning),
    orderFailed: (reason: string) => build(FAILURE, strings('perps.order.failed'), reason),
    orderEdited: () => build(SUCCESS, strings('perps.order.edited')),
    editFailed: (reason: string) => build(FAILURE, strings('perps.order.edit_failed'), reason),
    shared: {
      // The second line appears only if direction, symbol and a nonzero amount are known. Unlike
      // in `describeSize`, the amount is shown as the caller wrote it, with its sign and trailing
      // zeros.
      cancellationInProgress: (direction?: string, amount?: string, symbol?: string, orderType?: string) =>
        build(
          IN_PROGRESS,
          orderType
            ? strings('perps.order.cancelling_order_in_progress', { detailedOrderType: orderType.toLowerCase() })
            : strings('perps.order.cancelling_order'),
          direction && amount && Number(amount) && symbol
            ? strings('perps.order.cancelling_order_subtitle', {
                direction: capitalize(direction),
                amount,
                assetSymbol: getPerpsDisplaySymbol(symbol),
              })
            : undefined,
        ),
      // The parameters are positional and mostly optional strings, so swapping two of them would
      // still compile. Note that the order differs from that of `cancellationInProgress`.
      cancellationSuccess: (
        reduceOnly: boolean | undefined,
        orderType?: string,
        direction?: string,
        amount?: string,
        symbol?: string,
      ) => {
        const size = describeSize({ direction, amount, symbol });
        // Used only if the size is unknown. A reduce-only order can only shrink a position, so for
        // it the sentence about available funds is left out and the toast has just a title.
        const rest = reduceOnly ? undefined : strings('perps.order.funds_are_available_to_trade');
        return build(
          SUCCESS,
          orderType
            ? strings('perps.order.order_cancelled_success', { detailedOrderType: capitalize(orderType.toLowerCase()) })
            : strings('perps.order.order_cancelled'),
          size ? strings('perps.order.order_placement_subtitle', size) : rest,
        );
      },
      get cancellationFailed() {
        return build(
          FAILURE,
          strings('perps.order.cancellation_failed'),
          strings('perps.order.cancellation_failed_text'),
        );
      },
      cancelAllSuccess: (successCount: number) =>
        build(SUCCESS, strings('perps.cancel_all_modal.success', { count: successCount })),
      // For runs in which some cancellations failed: with 3 of 5 done it takes 3 and 5. The caller
      // chooses between this and `cancelAllSuccess`, as neither compares the counts.
      cancelAllPartialSuccess: (successCount: number, totalCount: number) =>
        build(
          WARNING,
          strings('perps.cancel_all_modal.partial_title'),
          strings('perps.cancel_all_modal.partial', { successCount, totalCount }),
        ),
    },
  },
  positionManagement: {
    closePosition: {
      // The amount may be "0" for a whole position, in which case `describeClosing` shows its
      // general sentence.
      closeFullPositionInProgress: (direction?: string, amount?: string, symbol?: string) =>
        build(
          IN_PROGRESS,
          strings('perps.close_position.closing_position'),
          describeClosing({ direction, amount, symbol }),
        ),
      closePartialPositionInProgress: (direction?: string, amount?: string, symbol?: string) =>
        build(
          IN_PROGRESS,
          strings('perps.close_position.partially_closing_position'),
          describeClosing({ direction, amount, symbol }),
        ),
      // Without a price, or with a price of 0, the toast has only its title: no return can be
      // computed, and there is nothing to share. With one, the return comes from the given
      // position, so pass the position as it was before closing.
      closeFullPositionSuccess: (position: PerpsPosition, price?: number) =>
        buildClosed(strings('perps.close_position.position_closed'), position, price),
      // Differs from the full close in its title only; the return again follows from the price and
      // the position passed in.
      closePartialPositionSuccess: (position: PerpsPosition, price?: number) =>
        buildClosed(strings('perps.close_position.position_partially_closed'), position, price),
      /** Only a part of the requested size could be closed. */
      closeFilledInPart: ({ filled, asked, symbol }: { filled: string; asked: string; symbol: string }) =>
        build(
          WARNING,
          strings('perps.order.filled_in_part'),
          strings('perps.order.closed_part', {
            filled: describeCoins(filled, symbol),
            asked: describeCoins(asked, symbol),
          }),
        ),
      marketClose: {
        full: {
          // Takes no reason, so the second line is a fixed text. Like the getters below, it is
          // translated on each access.
          get closeFullPositionFailed() {
            return build(FAILURE, strings('perps.close_position.failed'), strings('perps.close_position.failed_text'));
          },
        },
        partial: {
          get closePartialPositionFailed() {
            return build(
              FAILURE,
              strings('perps.close_position.partial_failed'),
              strings('perps.close_position.failed_text'),
            );
          },
        },
      },
      limitClose: {
        full: {
          // The limit order has only been placed, so unlike the toasts for a finished close this
          // one names no return and offers no sharing.
          get fullPositionCloseSubmitted() {
            return build(SUCCESS, strings('perps.close_position.limit_placed'));
          },
          get fullPositionCloseFailed() {
            return build(
              FAILURE,
              strings('perps.close_position.limit_failed'),
              strings('perps.close_position.failed_text'),
            );
          },
        },
        partial: {
          get partialPositionCloseFailed() {
            return build(
              FAILURE,
              strings('perps.close_position.limit_partial_failed'),
              strings('perps.close_position.failed_text'),
            );
          },
        },
      },
    },
    flip: {
      // The direction is inserted without `capitalize`, so its spelling is up to the caller. The
      // symbol is converted to its display form here.
      success: (direction: string, symbol: string) =>
        build(SUCCESS, strings('perps.flip.success', { direction, assetSymbol: getPerpsDisplaySymbol(symbol) })),
      /** The position was closed, but the exchange refused to open the other one. */
      onlyClosed: (reason: string) => build(WARNING, strings('perps.close_position.position_closed'), reason),
      // For a flip that failed as a whole. If the old position is already gone, `onlyClosed`
      // applies instead, since its title says so.
      failed: (reason: string) => build(FAILURE, strings('perps.flip.failed'), reason),
    },
    /** The exchange has liquidated the position. */
    liquidated: (size: string, symbol: string) =>
      build(
        FAILURE,
        strings('perps.liquidated.title', { market: getPerpsDisplaySymbol(symbol) }),
        strings('perps.liquidated.text', { size: describeCoins(size, symbol) }),
      ),
    margin: {
      // The amount goes into the title unchanged, so it must already be formatted for the user;
      // the same holds for `removed`.
      added: (amount: string) => build(SUCCESS, strings('perps.margin.added', { amount })),
      removed: (amount: string) => build(SUCCESS, strings('perps.margin.removed', { amount })),
      failed: (reason: string) => build(FAILURE, strings('perps.margin.failed'), reason),
    },
    tpsl: {
      get updated() {
        return build(SUCCESS, strings('perps.tpsl.updated'));
      },
      failed: (reason: string) => build(FAILURE, strings('perps.tpsl.failed'), reason),
    },
  },
} as const;

/**
 * Does nothing if no toast component is mounted, so callers cannot rely on the message having been
 * seen.
 */
export const showPerpsToast = (options: ToastOptions): void => toastRef.current?.showToast(options);

/** After these errors, titles such as "The position is still open" would be wrong, or could be. */
const TOLD_ALONE: readonly string[] = [
  PERPS_ERROR_CODES.ORDER_OUTCOME_UNKNOWN,
  PERPS_ERROR_CODES.ORDER_REDUCES_NOTHING,
  PERPS_ERROR_CODES.POSITION_NOT_FOUND,
  PERPS_ERROR_CODES.WITHDRAW_OUTCOME_UNKNOWN,
];

/** Shows why an operation has failed, with the title of `getToast` if it is true. */
export function showPerpsFailure(error: string, getToast: (reason: string) => ToastOptions): void {
  // The readable reason is made from the original error, before the code is looked up, and serves
  // as either the title or the second line below.
  const reason = handlePerpsError({ error });
  // An error that matches no known pattern is compared as it is, which covers errors that already
  // are one of the codes.
  const code = matchApiErrorPattern(error) ?? error;
  // For the listed codes `getToast` is not called at all: after `POSITION_NOT_FOUND`, for example,
  // the reason itself becomes the title of a warning without a second line. Other errors keep the
  // operation's title, with the reason passed to it.
  showPerpsToast(TOLD_ALONE.includes(code) ? build(WARNING, reason) : getToast(reason));
}
