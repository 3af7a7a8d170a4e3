import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  KeyValueRow,
  Spinner,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { isExitOrder, type PerpsPosition } from '@nembra/perps-controller';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { type ToastOptions, ToastVariants } from '~/component-library/components/Toast';
import { strings } from '~/locales/i18n';
import { formatPerpsFiat } from '~/util/perps';
import { useTraderKey } from '../frame/useLeaveOnSwitch';
import { usePerpsLiveOrders, usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { useCloseAllFees } from '../hooks/usePerpsOrderFees';
import { PerpsPointsRow } from '../parts/PerpsPointsRow';
import { PerpsPositionsViewSelectorsIDs as ids } from '../testIds';
import { getPerpsToastLabels, PerpsToastOptions, showPerpsFailure, showPerpsToast } from '../trading/perpsToasts';
import { readTrader } from '../trading/tradeSteps';
import { usePerpsTrading } from '../trading/usePerpsTrading';

type BatchResult = {
  successCount: number;
  failureCount: number;
  error?: string;
  results?: readonly { error?: string }[];
};
type Words = 'title' | 'description' | 'loading' | 'empty' | 'confirm' | 'keep';

function BatchSheet({
  texts,
  count,
  isDanger,
  children,
  onConfirm,
  onClose,
  testID,
  confirmTestID,
}: {
  texts: Record<Words, string>;
  count: number;
  isDanger?: boolean;
  children?: ReactNode;
  /** Resolves to whether the operation succeeded. `trader` is the account that confirmed it. */
  onConfirm: (origin: { trader: string }) => Promise<boolean>;
  onClose: () => void;
  testID: string;
  confirmTestID: string;
}) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [isBusy, setBusy] = useState(false);
  const close = () => sheet.current?.onCloseBottomSheet();
  // Another account may have positions too, but its user was not asked. The sheet closes a moment after a switch.
  const [trader] = useState(readTrader);
  const selected = useTraderKey();
  const [openedFor] = useState(selected);
  const hasOwnerLeft = selected !== openedFor;
  const leave = useEffectEvent(close);
  useEffect(() => {
    if (hasOwnerLeft) leave();
  }, [hasOwnerLeft]);
  const confirm = async () => {
    setBusy(true);
    if (await onConfirm({ trader })) close();
    else setBusy(false);
  };
  const isEmpty = count === 0 && !isBusy;
  return (
    <TitledSheet
      ref={sheet}
      title={texts.title}
      goBack={onClose}
      testID={testID}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={close}>
            {texts.keep}
          </Button>
          <Button
            isFullWidth
            isDanger={isDanger}
            isDisabled={isEmpty || isBusy}
            onPress={() => void confirm()}
            testID={confirmTestID}
          >
            {texts.confirm}
          </Button>
        </ButtonRow>
      }
    >
      {isBusy ? (
        <View style={tw('items-center gap-3 py-4')}>
          <Spinner />
          <Text color={TextColor.TextAlternative}>{texts.loading}</Text>
        </View>
      ) : (
        <>
          <Text color={TextColor.TextAlternative}>{isEmpty ? texts.empty : texts.description}</Text>
          {isEmpty ? null : children}
        </>
      )}
    </TitledSheet>
  );
}

const SUCCESS = {
  variant: ToastVariants.Icon,
  iconName: 'Check',
  iconColor: 'success-default',
  hapticsType: 'success',
};
const WARNING = {
  ...SUCCESS,
  iconName: 'Warning',
  iconColor: 'warning-default',
  hapticsType: 'warning',
};
const FAILURE = { variant: ToastVariants.Icon, iconName: 'CircleX', iconColor: 'error-default', hapticsType: 'error' };

const toastOf = (look: typeof SUCCESS, title: string, text: string) =>
  ({ ...look, hasNoTimeout: false, labelOptions: getPerpsToastLabels(title, text) }) as ToastOptions;

/** Shows how many positions were closed. Without any count or error, nothing was sent. */
export function tellClosedAll(result: BatchResult): boolean {
  const { successCount, failureCount, error } = result;
  const title = strings('perps.close_all_modal.success_title');
  if (successCount > 0 && failureCount === 0) {
    showPerpsToast(toastOf(SUCCESS, title, strings('perps.close_all_modal.success_message', { count: successCount })));
    return true;
  }
  if (successCount > 0) {
    const totalCount = successCount + failureCount;
    const text = strings('perps.close_all_modal.partial_success', { successCount, totalCount });
    showPerpsToast(toastOf(WARNING, strings('perps.close_all_modal.partial_title'), text));
    return true;
  }
  if (failureCount > 0 || error) {
    const text = strings('perps.close_all_modal.error_message');
    tellNoneDone(result, toastOf(FAILURE, strings('perps.close_all_modal.error_title'), text));
  }
  return false;
}

const tellNoneDone = ({ error, results = [] }: BatchResult, toast: ToastOptions) =>
  showPerpsFailure(error ?? results.find((one) => one.error)?.error ?? '', () => toast);

/** The result of cancelling all orders. It is "success" only if none is left. */
export function resolveCancelAllSuccessFeedback({ successCount, failureCount, error }: BatchResult) {
  const totalCount = successCount + failureCount;
  const isPartial = successCount > 0 && failureCount > 0;
  const hasFailed = totalCount > 0 || error !== undefined;
  const action = isPartial ? 'partial' : successCount > 0 ? 'success' : hasFailed ? 'error' : 'none';
  return { action, successCount, totalCount, shouldCloseOverlay: successCount > 0 } as const;
}

/** Closes all positions at the market price. */
export function PerpsCloseAllPositionsSheet({ onClose }: { onClose: () => void }) {
  const { positions } = usePerpsLivePositions({ throttleMs: 1_000 });
  const { closeAllPositions } = usePerpsTrading();
  const texts = {
    title: strings('perps.close_all_modal.title'),
    description: strings('perps.close_all_modal.description'),
    loading: strings('perps.close_all_modal.loading'),
    empty: strings('perps.close_all_modal.empty'),
    confirm: strings('perps.close_all_modal.confirm'),
    keep: strings('perps.close_all_modal.keep'),
  };
  return (
    <BatchSheet
      texts={texts}
      count={positions.length}
      isDanger
      onConfirm={async (origin) => tellClosedAll(await closeAllPositions(origin))}
      onClose={onClose}
      testID={ids.CLOSE_ALL_SHEET}
      confirmTestID={ids.CLOSE_ALL_CONFIRM}
    >
      <TotalFees positions={positions} />
    </BatchSheet>
  );
}

/** Cancels all open orders, except the exits of positions. */
export function PerpsCancelAllOrdersSheet({ onClose }: { onClose: () => void }) {
  const { orders } = usePerpsLiveOrders({ throttleMs: 1_000 });
  const { cancelAllOrders } = usePerpsTrading();
  const texts = {
    title: strings('perps.cancel_all_modal.title'),
    description: strings('perps.cancel_all_modal.description'),
    loading: strings('perps.cancel_all_modal.loading'),
    empty: strings('perps.cancel_all_modal.empty'),
    confirm: strings('perps.cancel_all_modal.confirm'),
    keep: strings('perps.cancel_all_modal.keep'),
  };
  const cancelAll = async (origin: { trader: string }) => {
    const { shared } = PerpsToastOptions.orderManagement;
    const result = await cancelAllOrders(origin);
    const { action, successCount, totalCount, shouldCloseOverlay } = resolveCancelAllSuccessFeedback(result);
    if (action === 'success') showPerpsToast(shared.cancelAllSuccess(successCount));
    if (action === 'partial') showPerpsToast(shared.cancelAllPartialSuccess(successCount, totalCount));
    if (action === 'error') {
      const text = strings('perps.cancel_all_modal.error_message');
      tellNoneDone(result, toastOf(FAILURE, strings('perps.cancel_all_modal.error_title'), text));
    }
    return shouldCloseOverlay;
  };
  return (
    <BatchSheet
      texts={texts}
      count={orders.filter((order) => !isExitOrder(order)).length}
      onConfirm={cancelAll}
      onClose={onClose}
      testID={ids.CANCEL_ALL_SHEET}
      confirmTestID={ids.CANCEL_ALL_CONFIRM}
    />
  );
}

function TotalFees({ positions }: { positions: readonly PerpsPosition[] }) {
  const fees = useCloseAllFees(positions);
  if (fees.totalFee === undefined) return null;
  return (
    <>
      <KeyValueRow keyLabel={strings('perps.close_position.fee')} value={formatPerpsFiat(fees.totalFee)} />
      <PerpsPointsRow fees={fees} />
    </>
  );
}
