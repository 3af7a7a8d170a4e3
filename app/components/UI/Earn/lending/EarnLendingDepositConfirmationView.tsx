/*
 * Shows a lending deposit for a last check and lets the user start its steps. The deposit arrives
 * as route parameters and goes whole into useLendingDeposit, which supplies the steps, the
 * progress and the confirm handler; this screen keeps no state of its own. The minimal-unit amount
 * is converted once to whole tokens, and that string feeds the hero, the reward rows and the
 * receive row. The parts below only format what they are given, except that the receive row also
 * looks up the symbol of the receipt token.
 */
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  KeyValueRow,
  Screen,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, fromTokenMinimalUnitString } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { HelpLinks, LENDING_FAQ_URL } from '~/constants/urls';
import { EngineHolder } from '~/core/Engine/holder';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { locale, strings } from '~/locales/i18n';
import { memoizedGetTokenStandardAndDetails } from '~/screens/Confirmations';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatFiat } from '~/util/amounts';
import { formatPercent } from '~/util/earn';
import { useParams } from '~/util/navigation/navUtils';
import { openHelpLink } from '~/util/openHelpLink';
import type { EarnToken } from '../earnTokens/types';
import { getYearlyReward } from '../input/getYearlyReward';
import { Erc20TokenHero } from './Erc20TokenHero';
import { InfoButton } from './InfoButton';
import { ProgressStepper } from './ProgressStepper';
import { EarnLendingSelectorsIDs } from './testIds';
import { type LendingDeposit, useLendingDeposit } from './useLendingDeposit';

/** Review of a deposit into a lending pool, with the steps that it takes. */
export function EarnLendingDepositConfirmationView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const deposit = useParams<LendingDeposit>();
  const { token, amountTokenMinimalUnit, amountFiat } = deposit;
  // A defined loadingStep means that a step is under way, and the button then shows its spinner.
  // The button is also disabled when the hook says so or when another account than the owner is
  // selected.
  const { steps, activeStep, loadingStep, isConfirmDisabled, isOwnerSelected, hasFailed, handleConfirm } =
    useLendingDeposit(deposit);
  // Whole tokens as a decimal string: with 6 decimals, '1500000' becomes '1.5'. The parts below
  // expect this form, not minimal units.
  const amount = fromTokenMinimalUnitString(amountTokenMinimalUnit, token.decimals);

  // The stepper is left out for a deposit of a single step. Besides having nothing to compare, it
  // divides by the number of steps minus one, so it must not be rendered with fewer than two.
  const footer = (
    <View style={tw('gap-4')}>
      {steps.length > 1 ? <ProgressStepper {...{ steps, activeStep, loadingStep }} /> : null}
      <Button
        size={ButtonSize.Lg}
        isFullWidth
        isLoading={loadingStep !== undefined}
        isDisabled={isConfirmDisabled || !isOwnerSelected}
        onPress={handleConfirm}
        testID={EarnLendingSelectorsIDs.CONFIRM_BUTTON}
      >
        {strings('earn_lending.confirm')}
      </Button>
      <SmallPrint />
    </View>
  );
  // One banner serves two cases. If the deposit has failed and another account is selected as
  // well, the text about the account wins, because the description depends on isOwnerSelected
  // alone.
  return (
    <Screen
      title={strings('earn_lending.title', { symbol: token.symbol })}
      onBack={goBack}
      footer={footer}
      testID={EarnLendingSelectorsIDs.DEPOSIT_VIEW}
    >
      <Erc20TokenHero token={token} amount={amount} amountFiat={amountFiat} />
      {hasFailed || !isOwnerSelected ? (
        <BannerAlert
          severity={BannerAlertSeverity.Warning}
          description={strings(isOwnerSelected ? 'earn_lending.failed' : 'earn_lending.other_account')}
          testID={EarnLendingSelectorsIDs.FAILURE}
        />
      ) : null}
      <RewardRows token={token} amount={amount} />
      <ReceiveRow token={token} amount={amount} />
    </Screen>
  );
}

type PartProps = { token: EarnToken; amount: string };

/**
 * Shows the rate and the reward that the amount would earn in a year at that rate. It renders
 * nothing when the token has no rate, rather than promising an empty reward.
 */
function RewardRows({ token: { experience, symbol, tokenFiatRate }, amount }: PartProps) {
  const currency = useSelector(selectCurrentCurrency);
  const { apr } = experience;
  if (!apr) return null;
  const reward = getYearlyReward(amount, apr);
  // The fiat part is appended only for a positive price; otherwise the row ends after the symbol.
  // A reward of 5 tokens at a price of 2 adds the formatted value of 10 in brackets.
  const fiat = tokenFiatRate > 0 ? ` (${formatFiat(reward.times(tokenFiatRate), currency, 2)})` : '';
  return (
    <>
      <KeyValueRow
        keyLabel={strings('earn_lending.apr')}
        keyEndAccessory={
          <InfoButton title={strings('earn_lending.apr')}>{strings('earn_lending.apr_info')}</InfoButton>
        }
        value={strings('earn_lending.apr_value', { rate: formatPercent(apr) })}
        valueTextProps={{ color: TextColor.SuccessDefault }}
      />
      <KeyValueRow
        keyLabel={strings('earn_lending.yearly_reward')}
        value={`${formatTokenQuantity(reward.toFixed(), locale)} ${symbol}${fiat}`}
      />
    </>
  );
}

/** The receipt token that the account will receive. */
function ReceiveRow({ token: { chainId, experience, symbol }, amount }: PartProps) {
  const tokenAddress = experience.market?.outputToken.address;
  // Looks up the receipt token's details on the token's own chain, through the network client
  // found for chainId, and runs again when the address or the chain changes.
  const { value: receipt } = useAsyncResult(async () => {
    const networkClientId = EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId as never);
    return memoizedGetTokenStandardAndDetails({ tokenAddress, networkClientId });
  }, [tokenAddress, chainId]);
  // This exit has to stay below the hook above, since React needs the same hooks in the same order
  // on each render.
  if (!tokenAddress) return null;
  // Until the lookup has delivered a symbol, the row uses that of the deposited token. The amount
  // is printed unchanged under either name, so the row counts one receipt token for each token
  // deposited.
  const name = receipt?.symbol ?? symbol;
  return (
    <KeyValueRow
      keyLabel={strings('earn_lending.receive')}
      keyEndAccessory={
        <InfoButton title={strings('earn_lending.receive')}>
          {strings('earn_lending.receive_info', { symbol: name })}
        </InfoButton>
      }
      valueStartAccessory={
        <TokenAvatar address={tokenAddress} chainId={chainId} name={name} size="sm" hasBadge={false} />
      }
      value={`${formatTokenQuantity(amount, locale)} ${name}`}
    />
  );
}

function SmallPrint() {
  const tw = useTailwind();
  return (
    <View style={tw('items-center')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
        {strings('earn_lending.small_print')}
      </Text>
      <View style={tw('flex-row flex-wrap justify-center gap-x-4')}>
        <TextButton onPress={() => openHelpLink(LENDING_FAQ_URL)}>{strings('earn_lending.how_it_works')}</TextButton>
        <TextButton onPress={() => openHelpLink(HelpLinks.TERMS_OF_USE)}>{strings('earn_lending.terms')}</TextButton>
      </View>
    </View>
  );
}
