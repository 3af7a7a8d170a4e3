import {
  FontWeight,
  HelpText,
  Icon,
  IconColor,
  Screen,
  Text,
  TextColor,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { toChecksumAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { AmountFigure, AmountKeyboard, percentAmounts } from '~/components/UI/AmountEntry';
import { NftMediaView } from '~/components/UI/NftMedia';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { formatAmountMaxPrecision, formatFiat } from '~/util/amounts';
import { useAmountFault } from '../moxel/useAmountFault';
import { useMoxelFunds } from '../moxel/useMoxelFunds';
import { SettledRecipientRow } from '../recipient/RecipientRow';
import { ReviewFailure } from '../review/ReviewFailure';
import { SendAlertModal } from '../review/SendAlertModal';
import { useSendReview } from '../review/useSendReview';
import { useSendContext, useSendType } from '../SendContext';
import { SendAmountSelectorsIDs as ids } from '../testIds';
import { findNft } from '../transfer/findNft';
import { getAssetDecimals, isCollectible } from '../transfer/prepareEVMTransaction';
import { ChainType, type SendAsset } from '../types';
import { useSendNetworkName } from '../useSendNetworkName';
import { useSendScreenNavigation } from '../useSendScreenNavigation';
import { BalanceLine } from './BalanceLine';
import { OldPriceNotice } from './OldPriceNotice';
import { EMPTY_ENTRY, type Entry, FIAT_DECIMALS, isEverything, readEntry } from './readEntry';
import { useSendFunds } from './useSendFunds';

const NFT_PICTURE = { width: 100, height: 100, borderRadius: 12 };

/** Asks for the amount to send, in units of the asset or in the user's currency. */
export function Amount() {
  const { goBack } = useNavigation();
  const { asset } = useSendContext();
  const { isEvmSendType } = useSendType();
  const { fromAccount } = useSendContext();
  const decimals = asset && getAssetDecimals(asset);

  if (!asset || decimals === undefined || (!isEvmSendType && !fromAccount?.metadata.moxel)) {
    return (
      <Screen testID={ids.CONTAINER} onBack={goBack}>
        <PageTitle title={strings('send.unsendable_title')} description={strings('send.unsendable_description')} />
      </Screen>
    );
  }
  // The key resets the form when the asset changes, because the typed digits were meant for the previous one.
  const Form = isEvmSendType ? EvmAmountForm : MoxelAmountForm;
  return <Form key={`${asset.chainId} ${asset.address} ${asset.tokenId}`} asset={asset} decimals={decimals} />;
}

type FormProps = { asset: SendAsset; decimals: number };

function EvmAmountForm(props: FormProps) {
  return <AmountForm {...props} funds={useSendFunds(props.asset, props.decimals)} />;
}

function MoxelAmountForm(props: FormProps) {
  return <AmountForm {...props} isOfMoxel funds={useMoxelFunds(props.asset, props.decimals)} />;
}

function AmountForm({
  asset,
  decimals,
  funds,
  isOfMoxel = false,
}: FormProps & { funds: ReturnType<typeof useSendFunds>; isOfMoxel?: boolean }) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { gotToSendScreen } = useSendScreenNavigation();
  const { predefinedRecipient, requestedAmount, updateAmount } = useSendContext();
  const network = useSendNetworkName();
  const currency = useSelector(selectCurrentCurrency);
  const nft = useSelector((state: RootState) => findNft(state, asset));
  const { review, cancel, isChecking, hasFailed, alertModal } = useSendReview();
  const [entry, setEntry] = useState<Entry>(requestedAmount ? { text: requestedAmount, isFiat: false } : EMPTY_ENTRY);
  const [wantsFiat, setWantsFiat] = useState(false);

  const { fiatRate, coinSymbol, isCoin } = funds;
  const showsFiat = wantsFiat && fiatRate !== undefined;
  const { units, value, text, error, warning } = readEntry(entry, funds, showsFiat);
  const symbol = asset.symbol ?? asset.name ?? '';
  const maxValueMode = !isCollectible(asset) && isEverything(entry);
  // A maximum amount is not checked here, because it is recalculated when it is signed.
  const fault = useAmountFault(value, isOfMoxel && units > 0n && !error && !maxValueMode);
  const to = predefinedRecipient?.chainType === ChainType.EVM && toChecksumAddress(predefinedRecipient.address);
  const toFiatText = (amount: string) => fiatRate && formatFiat(new BigNumber(amount).times(fiatRate), currency, 2);
  const other = showsFiat ? `${formatAmountMaxPrecision(locale, value)} ${symbol}` : toFiatText(value);
  const notice = warning ?? (isCoin && maxValueMode && !error ? 'less_the_fee' : undefined);

  function change(next: typeof entry): void {
    cancel();
    setEntry(next);
  }

  function submit(): void {
    const amount = { value, maxValueMode };
    updateAmount(amount);
    if (to) void review({ address: to, requestedChainId: predefinedRecipient?.requestedChainId }, amount);
    else gotToSendScreen(RouteNames.SEND.RECIPIENT);
  }

  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        title={strings('send.title_on', { network })}
        onBack={goBack}
        footer={
          <View style={tw('-mt-3 -mb-6')}>
            <AmountKeyboard
              value={text}
              decimals={showsFiat ? FIAT_DECIMALS : decimals}
              onChange={(typed) => change({ text: typed.value, isFiat: showsFiat })}
              quickAmounts={percentAmounts(funds.balance ? (percent) => change({ percent }) : undefined)}
              amountError={error ? strings(`send.error.${error}`, { symbol }) : fault}
              submitDisabled={units === 0n}
              isSubmitting={isChecking}
              onSubmit={submit}
            />
          </View>
        }
      >
        <View style={tw('grow gap-3 pb-4')}>
          {nft ? <NftMediaView collectible={nft} style={NFT_PICTURE} /> : null}
          <AmountFigure text={text} unit={showsFiat ? currency.toUpperCase() : symbol} hasError={error !== undefined} />
          {other ? (
            <Touchable
              testID={ids.CURRENCY_TAG}
              accessibilityHint={strings('send.switch_unit')}
              onPress={() => setWantsFiat(!showsFiat)}
              style={[
                tw('min-h-11 flex-row items-center justify-center gap-2 self-start rounded-lg bg-section px-3'),
                TAG,
              ]}
              pressedStyle={tw('bg-muted-pressed')}
            >
              <Text fontWeight={FontWeight.Medium} color={TextColor.TextAlternative} twClassName="shrink">
                {other}
              </Text>
              <Icon name="SwapVertical" color={IconColor.IconAlternative} />
            </Touchable>
          ) : null}
          {other ? <OldPriceNotice asset={asset} /> : null}
          {to ? <SettledRecipientRow address={to} /> : null}
          {notice ? (
            <HelpText testID={ids.NOTICE} severity={warning && 'warning'} color={TextColor.TextAlternative}>
              {strings(`send.notice.${notice}`, { symbol: coinSymbol })}
            </HelpText>
          ) : null}
          {hasFailed ? <ReviewFailure /> : null}
        </View>
        <BalanceLine funds={funds} units={units} symbol={symbol} toFiatText={toFiatText} />
      </Screen>
      {alertModal ? <SendAlertModal {...alertModal} /> : null}
    </View>
  );
}

const TAG = { minWidth: 100, maxWidth: '100%' } as const;
