import {
  type BottomSheetRef,
  ListItem,
  maskOf,
  SensitiveTextLength,
  Skeleton,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { TokenAvatar, TokenListSkeleton } from '~/components/UI/Tokens';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectAssetsBySelectedAccountGroup } from '~/selectors/assets/assetList';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectStablecoinLendingEnabledFlag } from '~/selectors/featureFlagController/earn';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { formatPercent } from '~/util/earn';
import { useFormatters } from '~/util/intl';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { getDecimalChainId } from '~/util/networks';
import { EVENT_LOCATIONS, EVENT_PROVIDERS } from '../constants';
import type { EarnToken, EarnTokenFilter } from '../earnTokens/types';
import { useEarnTokens } from '../earnTokens/useEarnTokens';
import { useReadMissing } from '../earnTokens/useReadMissing';
import { EARN_INPUT_VIEW_ACTIONS, type EarnInputViewAction } from '../input/actions';
import { openEarnScreen } from '../openEarnScreen';
import { UpsellBanner } from './UpsellBanner';

const SCREENS = {
  [EARN_INPUT_VIEW_ACTIONS.DEPOSIT]: RouteNames.STAKING.STAKE,
  [EARN_INPUT_VIEW_ACTIONS.WITHDRAW]: RouteNames.STAKING.UNSTAKE,
};
const MASK = maskOf(SensitiveTextLength.Short);

export function EarnTokenListWrapper() {
  const isOn = useSelector(selectStablecoinLendingEnabledFlag);
  const { goBack } = useNavigation();
  useEffect(() => {
    // An empty sheet would cover the screen and catch its touches.
    if (!isOn) goBack();
  }, [isOn, goBack]);
  return isOn ? <EarnTokenList /> : null;
}

/** List of tokens to earn with, or to withdraw. */
export function EarnTokenList() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const { tokenFilter, onItemPressScreen } = useParams<{
    tokenFilter: EarnTokenFilter;
    onItemPressScreen?: EarnInputViewAction;
  }>();
  useReadMissing();
  const tokens = useEarnTokens(tokenFilter);
  // Native coins are listed even at zero balance, so an empty list means that assets are still loading.
  const isLoading = useSelector(
    (state: RootState) => Object.keys(selectAssetsBySelectedAccountGroup(state)).length === 0,
  );
  const sheet = useRef<BottomSheetRef>(null);
  const isDeposit = onItemPressScreen === EARN_INPUT_VIEW_ACTIONS.DEPOSIT;
  const isWithdrawal = onItemPressScreen === EARN_INPUT_VIEW_ACTIONS.WITHDRAW;

  const pick = (token: EarnToken) =>
    sheet.current?.onCloseBottomSheet(async () => {
      try {
        if (onItemPressScreen) await openEarnScreen(SCREENS[onItemPressScreen], token);
      } catch (error) {
        AppLogger.error(error, 'The network of the token could not be selected');
        return;
      }
      const properties = {
        provider: EVENT_PROVIDERS.TORVANE,
        location: EVENT_LOCATIONS.WALLET_ACTIONS_BOTTOM_SHEET,
        token_name: token.name,
        token_symbol: token.symbol,
        token_chain_id: getDecimalChainId(token.chainId),
      };
      trackEvent(createEventBuilder(KestlyticsEvents.EARN_TOKEN_LIST_ITEM_CLICKED).addProperties(properties).build());
    });

  return (
    <TitledSheet
      ref={sheet}
      title={strings(isWithdrawal ? 'stake.pick_withdraw' : 'stake.pick_deposit')}
      goBack={goBack}
      scrollTestID="earn-token-list"
    >
      <View style={tw('gap-3')}>
        {tokens.length > 0 && isDeposit ? <PossibleEarnings tokens={tokens} /> : null}
        {tokens.map((token) => (
          <EarnTokenListItem
            key={`${token.chainId} ${token.address} ${token.isStaked}`}
            token={token}
            isWithdrawal={isWithdrawal}
            onPress={() => pick(token)}
          />
        ))}
        {tokens.length === 0 && isLoading ? <EarnTokenListSkeletonPlaceholder /> : null}
        {tokens.length === 0 && !isLoading ? (
          <Text color={TextColor.TextAlternative}>{strings('stake.nothing_to_earn')}</Text>
        ) : null}
      </View>
    </TitledSheet>
  );
}

export function EarnTokenListSkeletonPlaceholder() {
  return (
    <View testID="earn-token-list-skeleton">
      <Skeleton height={150} twClassName="mb-3 rounded-lg" />
      <TokenListSkeleton />
    </View>
  );
}

/** What all listed tokens together could earn in a year; the best rate when their balance is too small. */
function PossibleEarnings({ tokens }: { tokens: readonly EarnToken[] }) {
  const { formatCurrency } = useFormatters();
  const currency = useSelector(selectCurrentCurrency);
  const isHidden = useSelector(selectPrivacyMode);
  const rateOf = ({ experience }: EarnToken) => Number(experience.apr ?? 0);
  const yearly = tokens.reduce((sum, token) => sum + (token.balanceFiatNumber * rateOf(token)) / 100, 0);
  const bestRate = formatPercent(Math.max(...tokens.map(rateOf)));
  return (
    <UpsellBanner
      primaryText={strings('stake.you_could_earn_up_to')}
      secondaryText={yearly < 0.01 || isHidden ? bestRate : formatCurrency(yearly, currency)}
      tertiaryText={strings('stake.per_year_on_your_tokens')}
    />
  );
}

function EarnTokenListItem({
  token,
  isWithdrawal,
  onPress,
}: {
  token: EarnToken;
  isWithdrawal: boolean;
  onPress: () => void;
}) {
  const isHidden = useSelector(selectPrivacyMode);
  const { address, balanceFiat, balanceFormatted, balanceMinimalUnit, chainId, experience, image, name } = token;
  const isEmpty = balanceMinimalUnit === '0';
  const amount = isHidden ? MASK : balanceFormatted;
  const rate = experience.apr === undefined ? undefined : strings('stake.apr', { rate: formatPercent(experience.apr) });
  return (
    <ListItem
      avatar={<TokenAvatar address={address} chainId={chainId} name={name} image={image} />}
      title={name}
      value={isWithdrawal ? amount : rate}
      valueProps={isWithdrawal ? undefined : { color: TextColor.SuccessDefault }}
      subvalue={isWithdrawal ? (isHidden ? MASK : balanceFiat) : isEmpty ? undefined : amount}
      onPress={onPress}
      testID={`earn-token-list-item-${token.symbol}-${chainId}`}
    />
  );
}
