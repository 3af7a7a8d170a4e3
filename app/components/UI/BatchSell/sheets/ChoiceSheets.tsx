import { type BottomSheetRef, ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { setBatchSellDestToken, setBatchSellTokenSlippages } from '~/actions/bridge';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { getReceiveTokenCandidates } from '~/components/UI/QuickBuy';
import { AUTO_SLIPPAGE_VALUE, CustomSlippageSheet, DefaultSlippageSheet } from '~/components/UI/Slippage';
import { TokenAvatar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import {
  selectBatchSellDestToken,
  selectBatchSellSourceTokens,
  selectBatchSellTokenSlippages,
} from '~/selectors/bridge';
import { goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { isSameBridgeToken } from '~/util/swaps';
import { getBatchSellSlippage } from '../slippage';
import { BatchSellDestinationTokenSelectorModalSelectorsIDs as IDs } from '../testIds';

/** Selects the token to receive: a stablecoin or the native coin of the same network. */
export function BatchSellDestinationTokenSelectorModal() {
  const navigation = useNavigation();
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  const chosen = useSelector(selectBatchSellDestToken);
  const sold = useSelector(selectBatchSellSourceTokens);
  const offered = getReceiveTokenCandidates(chosen?.chainId).filter(
    (token) => token.chainId === chosen?.chainId && !sold.some((one) => isSameBridgeToken(one, token)),
  );
  return (
    <TitledSheet
      ref={sheet}
      title={strings('batch_sell.receive')}
      goBack={() => goBackIfFocused(navigation)}
      closeButtonProps={{ testID: IDs.CLOSE_BUTTON }}
      testID={IDs.SHEET}
    >
      <View role="radiogroup">
        {offered.map((token) => (
          <ListItem
            key={token.address}
            avatar={
              <TokenAvatar
                address={token.address}
                chainId={token.chainId}
                name={token.name ?? token.symbol}
                image={token.image}
              />
            }
            title={token.symbol}
            description={token.name}
            isSelected={isSameBridgeToken(token, chosen)}
            onPress={() => {
              dispatch(setBatchSellDestToken(token));
              sheet.current?.onCloseBottomSheet();
            }}
            testID={`${IDs.TOKEN_ROW}-${token.symbol}`}
          />
        ))}
      </View>
    </TitledSheet>
  );
}

/** Sets the slippage for the sale of one token. */
export function BatchSellDefaultSlippageModal() {
  const navigation = useNavigation();
  const dispatch = useDispatch();
  const { batchSellAssetId } = useParams<{ batchSellAssetId: string }>();
  const slippages = useSelector(selectBatchSellTokenSlippages);
  const [isCustom, setIsCustom] = useState(false);
  const slippage = getBatchSellSlippage(slippages, batchSellAssetId) ?? AUTO_SLIPPAGE_VALUE;
  const props = {
    slippage,
    onConfirm: (next: string) =>
      dispatch(
        setBatchSellTokenSlippages({
          ...slippages,
          [batchSellAssetId]: next === AUTO_SLIPPAGE_VALUE ? undefined : next,
        }),
      ),
    goBack: () => goBackIfFocused(navigation),
  };
  return isCustom ? (
    <CustomSlippageSheet {...props} />
  ) : (
    <DefaultSlippageSheet {...props} onCustom={() => setIsCustom(true)} />
  );
}
