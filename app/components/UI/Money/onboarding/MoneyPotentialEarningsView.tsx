/*
 * Lists the tokens that can be deposited, with projections from `useProjection`, and starts
 * deposits from there. `useHoldings` serves only to tell a list that is still loading from one
 * that is really empty. The footer button starts a deposit without naming a token, while a row
 * passes its own token along; both report the press first. Privacy mode masks the amounts, and an
 * unknown rate removes the projections but leaves the balances.
 */
import {
  Button,
  ButtonIcon,
  Figure,
  FontWeight,
  ListItem,
  maskOf,
  Screen,
  SensitiveTextLength,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenAvatar, TokenListSkeleton } from '~/components/UI/Tokens';
import { useHoldings } from '~/hooks/useHoldings';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectRelayFixedSpread } from '~/selectors/featureFlagController/pay';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { MONEY_BUTTON_INTENTS, MONEY_BUTTON_TYPES, SCREEN_NAMES, useMoneyAnalytics } from '../analytics';
import { isMoneyDepositFeeSubsidized } from '../deposit/eligibleAssets';
import { NoFeeTag } from '../deposit/NoFeeTag';
import { useStartDeposit } from '../deposit/useStartDeposit';
import { openMoneySheet } from '../navigation';
import { MoneyPotentialEarningsViewTestIds as ids, PotentialEarningsTokenRowTestIds as rowIds } from '../testIds';
import { useProjection } from './useProjection';

/** Lists the wallet's tokens with what each could earn in a year. A press deposits the token. */
export function MoneyPotentialEarningsView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const isHidden = useSelector(selectPrivacyMode);
  const routes = useSelector(selectRelayFixedSpread);
  // Looked up by chain ID for each row's description. A chain without a configuration gives a row
  // without a network name.
  const networks = useSelector(selectEvmNetworkConfigurationsByChainId);
  const { trackButtonClicked, trackTokenButtonClicked } = useMoneyAnalytics({
    screenName: SCREEN_NAMES.MONEY_POTENTIAL_EARNINGS,
  });
  // `total` and `projected` cover the same assets as the rows. Earnings grow in proportion to the
  // balance, so the headline matches the sum of the rows before rounding: at a rate of 0.05,
  // balances of 100 and 300 earn about 5 and 15, and the total of 400 earns about 20.
  const { assets, apyText, total, projected, project, write } = useProjection();
  const { amounts, prices } = useHoldings();
  // Counts as loading only while the list is empty. Once there are assets, a refresh of amounts or
  // prices leaves the rows in place instead of bringing back the skeleton.
  const isLoading = assets.length === 0 && (amounts === 'loading' || prices === 'loading');
  const startDeposit = useStartDeposit();
  // The mask has a fixed length, so it does not give away how long the amount is. The headline
  // does not need it, since `Figure` gets `isHidden` itself.
  const mask = (amount: string) => (isHidden ? maskOf(SensitiveTextLength.Short) : amount);

  const add = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: MONEY_BUTTON_INTENTS.ADD_MONEY,
      label_key: 'money.potential_earnings.cta',
      redirect_target: SCREEN_NAMES.MONEY_DEPOSIT,
    });
    void startDeposit();
  };
  // `index` is the row's place in the list as shown, and is reported from 1: the first of five
  // rows sends position 1 and a list size of 5.
  const move = ({ address, chainId, symbol }: (typeof assets)[number], index: number) => {
    const label = strings('money.potential_earnings.add', { symbol });
    trackTokenButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: MONEY_BUTTON_INTENTS.ADD_MONEY,
      label_localized: label,
      label_en: label,
      redirect_target: SCREEN_NAMES.MONEY_DEPOSIT,
      token_symbol: symbol,
      token_position_in_list: index + 1,
      token_chain_id: chainId,
      tokens_in_list: assets.length,
      token_has_balance: true,
    });
    // Address and chain ID belong together, since the same address can exist on several chains.
    // The row keys join both for the same reason. The casts change the types only and check
    // nothing at run time.
    void startDeposit({ preferredPaymentToken: { address: address as Hex, chainId: chainId as Hex } });
  };

  // The headline needs a known rate and a finished load. An empty list still gets one when the
  // rate is known: no balances add up to 0, so it shows a plus sign before a zero amount, above
  // the text for the empty list.
  return (
    <Screen
      title={strings('money.potential_earnings.title')}
      onBack={goBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      headerEndAccessory={
        <ButtonIcon
          iconName="Info"
          accessibilityLabel={strings('money.potential_earnings.about')}
          onPress={() => openMoneySheet(RouteNames.MONEY.MODALS.EARNINGS_INFO_SHEET, { about: 'estimate' })}
          testID={ids.INFO_BUTTON}
        />
      }
      scrollTestID={ids.SCROLL_VIEW}
      testID={ids.CONTAINER}
      footer={
        <Button size="lg" isFullWidth onPress={add} testID={ids.CTA_BUTTON}>
          {strings('money.potential_earnings.cta')}
        </Button>
      }
    >
      {projected === undefined || isLoading ? null : (
        <Figure amount={`+${write(projected)}`} isHidden={isHidden} testID={ids.PROJECTED} />
      )}
      <Text color={TextColor.TextAlternative} twClassName="pt-2" testID={ids.DESCRIPTION}>
        {apyText
          ? strings('money.potential_earnings.description', { apy: apyText })
          : strings('money.potential_earnings.description_no_apy')}
      </Text>
      {isLoading ? (
        <TokenListSkeleton />
      ) : assets.length === 0 ? (
        <Text twClassName="pt-6">{strings('money.potential_earnings.empty')}</Text>
      ) : (
        <>
          <View style={tw('flex-row flex-wrap justify-between gap-x-3 pb-2 pt-8')}>
            <Text color={TextColor.TextAlternative}>{strings('money.potential_earnings.total')}</Text>
            <Text fontWeight={FontWeight.Medium} testID={ids.TOTAL}>
              {mask(write(total))}
            </Text>
          </View>
          {assets.map((asset, index) => {
            // A token without a fiat value counts as 0 here, as it does in `total` and in the
            // balance below. The result is undefined only when the rate is unknown, so either all
            // rows show a projection or none does.
            const earned = project(asset.fiat?.balance ?? 0);
            return (
              <ListItem
                key={`${asset.chainId}-${asset.address}`}
                avatar={<TokenAvatar {...asset} address={asset.address} />}
                title={asset.name || asset.symbol}
                titleProps={{ numberOfLines: 1 }}
                titleEndAccessory={isMoneyDepositFeeSubsidized(routes, asset) ? <NoFeeTag /> : undefined}
                description={networks[asset.chainId as Hex]?.name}
                value={
                  earned === undefined
                    ? undefined
                    : strings('money.potential_earnings.projected_of', { amount: mask(write(earned)) })
                }
                valueProps={{ color: TextColor.SuccessDefault, testID: rowIds.PROJECTED }}
                subvalue={mask(write(asset.fiat?.balance ?? 0))}
                subvalueProps={{ testID: rowIds.BALANCE }}
                accessibilityHint={strings('money.potential_earnings.add', { symbol: asset.symbol })}
                onPress={() => move(asset, index)}
                testID={ids.TOKEN_ROW(index)}
              />
            );
          })}
        </>
      )}
    </Screen>
  );
}
