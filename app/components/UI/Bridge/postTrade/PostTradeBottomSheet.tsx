import { findBridgeHistoryItem } from '@nembra/bridge-status-controller';
import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { setDestToken, setIsDestTokenManuallySet, setSourceAmount, setSourceToken } from '~/actions/bridge';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { navigateToTransactionDetails } from '~/components/UI/Activity';
import { EngineHolder } from '~/core/Engine/holder';
import { hidePostTradeNotificationSurface, showPostTradeNotificationSurface } from '~/core/Swaps';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { selectBridgeHistoryForAccount } from '~/selectors/bridge';
import { PostTradeStatus, selectReceivedAmount, selectTradeStatus } from '~/selectors/tradeStatus';
import type { RootState } from '~/store/types';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { requestQuotes } from '../quote/useQuoteRequests';
import { PostTradeBottomSheetTestIds as IDs } from '../testIds';
import { trackPostTradeAction } from './analytics';
import { getTradeSubtitle } from './getTradeSubtitle';
import { StatusIcon } from './StatusIcon';
import { TradeSuggestions } from './TradeSuggestions';
import type { PostTradeParams } from './types';
import { usePostTradeHaptics } from './usePostTradeHaptics';

/** Shows the progress of a submitted trade until it has arrived or failed. */
export function PostTradeBottomSheet() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const sheet = useRef<BottomSheetRef>(null);
  const params = useParams<PostTradeParams>();
  const status = useSelector((state: RootState) => selectTradeStatus(state, params));
  const destAmount = useSelector((state: RootState) => selectReceivedAmount(state, params)) ?? params.destAmount;
  const isBridge = params.sourceToken?.chainId !== params.destToken?.chainId;
  const close = (callback?: () => void) => sheet.current?.onCloseBottomSheet(callback);
  usePostTradeHaptics(status, params);

  useEffect(() => {
    showPostTradeNotificationSurface();
    return hidePostTradeNotificationSurface;
  }, []);

  const tryAgain = () => {
    trackPostTradeAction('try_again', status, params);
    const { sourceToken, destToken, sourceAmount } = params;
    if (sourceToken) dispatch(setSourceToken(sourceToken));
    if (destToken) {
      dispatch(setDestToken(destToken));
      dispatch(setIsDestTokenManuallySet(true));
    }
    // The sheet may stay open for minutes. If another account is selected meanwhile, it must not repeat this account's
    // trade.
    const bridgeHistory = selectBridgeHistoryForAccount(store.getState());
    const isOwn = findBridgeHistoryItem({ bridgeHistory, ...params }) !== undefined;
    dispatch(setSourceAmount(isOwn ? sourceAmount : undefined));
    EngineHolder.context.BridgeController.resetState();
    requestQuotes(store.getState());
    close();
  };
  const viewActivity = () => {
    trackPostTradeAction('view_activity', status, params);
    const { navigation: root } = NavigationHolder;
    close(() => root && navigateToTransactionDetails(root, { transactionId: params.transactionMetaId }));
  };

  return (
    <TitledSheet
      ref={sheet}
      title={strings(isBridge ? 'bridge.post_trade_modal.bridge' : 'bridge.post_trade_modal.swap')}
      goBack={() => goBackIfFocused(navigation)}
      closeButtonProps={{ testID: IDs.CLOSE_BUTTON }}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={viewActivity} testID={IDs.VIEW_ACTIVITY_BUTTON}>
            {strings('bridge.post_trade_modal.view_activity')}
          </Button>
          {status === PostTradeStatus.Failed ? (
            <Button isFullWidth onPress={tryAgain} testID={IDs.TRY_AGAIN_BUTTON}>
              {strings('bridge.post_trade_modal.try_again')}
            </Button>
          ) : (
            <Button isFullWidth onPress={() => close()}>
              {strings('bridge.post_trade_modal.done')}
            </Button>
          )}
        </ButtonRow>
      }
    >
      <View style={tw('items-center gap-3 py-4')}>
        <StatusIcon status={status} />
        <Text variant={TextVariant.HeadingMd} aria-live="polite" twClassName="text-center">
          {describeStatus(status, isBridge)}
        </Text>
        <Text color={TextColor.TextAlternative} twClassName="text-center">
          {getTradeSubtitle({ ...params, destAmount })}
        </Text>
        {status === PostTradeStatus.Failed ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
            {strings(isBridge ? 'bridge.post_trade_modal.failed_bridge' : 'bridge.post_trade_modal.failed_swap')}
          </Text>
        ) : null}
      </View>
      <TradeSuggestions
        trade={params}
        onChoose={({ symbol, address }) =>
          trackPostTradeAction('trending_token', status, params, {
            token_symbol_clicked: symbol,
            token_address_clicked: address,
            token_clicked_is_imported: false,
          })
        }
        onClose={close}
      />
    </TitledSheet>
  );
}

function describeStatus(status: PostTradeStatus, isBridge: boolean): string {
  if (status === PostTradeStatus.Failed) return strings('bridge.post_trade_modal.failed');
  if (status === PostTradeStatus.Success) return strings('bridge.post_trade_modal.success');
  return strings(isBridge ? 'bridge.post_trade_modal.bridging' : 'bridge.post_trade_modal.swapping');
}
