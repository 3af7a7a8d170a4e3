/*
 * Shows a lending withdrawal for a last check, together with what it does to the health factor of
 * the owner's loans. The withdrawal comes from the route with a first simulation, which a query
 * then keeps fresh while the screen is open. That one simulation drives the banner, the confirm
 * button and the health factor row, so the three agree. Sending is left to useLendingWithdrawal,
 * while FeeRow encodes the same kind of call separately, just to estimate its cost.
 */
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  FontFamily,
  KeyValueRow,
  KeyValueRowVariant,
  Screen,
  Skeleton,
} from '@nembra/design-system';
import { EarnSdk } from '@nembra/earn-controller';
import {
  formatChainIdToDec,
  formatTokenQuantity,
  fromTokenMinimalUnitString,
  type Hex,
  renderShortAddress,
} from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { Accordion, AccordionHeaderHorizontalAlignment } from '~/component-library/components/Accordions/Accordion';
import { lendingPools } from '~/constants/earn';
import { MINUTE, SECOND } from '~/constants/time';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { locale, strings } from '~/locales/i18n';
import { useNativeCurrency } from '~/screens/Confirmations';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { useNetworkFee } from '../useNetworkFee';
import {
  AAVE_WITHDRAWAL_RISKS,
  calculateAaveV3HealthFactorAfterWithdrawal,
  type HealthFactorSimulation,
} from '../withdrawalRisk/aaveV3';
import { INFINITE } from '../withdrawalRisk/readPool';
import { Erc20TokenHero } from './Erc20TokenHero';
import { HealthFactorRow } from './HealthFactorRow';
import { InfoButton } from './InfoButton';
import { EarnLendingSelectorsIDs } from './testIds';
import { type LendingWithdrawal, useLendingWithdrawal } from './useLendingWithdrawal';

/** Review of a withdrawal from a lending pool, with its effect on the account's loans. */
export function EarnLendingWithdrawConfirmationView() {
  const { goBack } = useNavigation();
  const withdrawal = useParams<LendingWithdrawal>();
  // The simulation is made for owner, the account the withdrawal was prepared for, whichever
  // account is selected now. If they differ, the banner says so and the button is disabled.
  const { owner, token, amountTokenMinimalUnit, amountFiat } = withdrawal;
  // Prices and debts keep changing while this screen is open.
  const { data: healthFactorSimulation } = useQuery({
    queryKey: ['healthFactorAfterWithdrawal', owner, token.chainId, token.address, amountTokenMinimalUnit],
    // The simulation from the route serves as initial data, so the first render already has a
    // value. A failed refetch leaves the last good data in place. With a gcTime of 0 the result is
    // dropped once the screen is gone, so a later visit starts from its own route parameters
    // instead of an old cached value.
    queryFn: () => calculateAaveV3HealthFactorAfterWithdrawal(owner, amountTokenMinimalUnit, token),
    initialData: withdrawal.healthFactorSimulation,
    // Retry soon when the pool did not answer.
    refetchInterval: ({ state }) => (state.data?.risk === AAVE_WITHDRAWAL_RISKS.UNKNOWN ? 5 * SECOND : MINUTE),
    gcTime: 0,
  });
  const { isConfirmDisabled, isOwnerSelected, hasFailed, handleConfirm } = useLendingWithdrawal(withdrawal);
  const network = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, token.chainId)?.name);
  // Finds the token that the pool pays out, to name it in the receive row. The row is left out
  // when it is not found.
  const { earnToken: underlying } = useEarnToken({
    address: token.experience.market?.underlying.address ?? '',
    chainId: token.chainId,
  });
  // Whole tokens, shown both in the hero and, under the symbol of the underlying token, in the
  // receive row: one lent token counts as one underlying token.
  const amount = fromTokenMinimalUnitString(amountTokenMinimalUnit, token.decimals);
  // A failed attempt takes precedence over the risk text, and the line below puts a wrong account
  // before both, so at most one warning is shown.
  const fault = hasFailed ? strings('earn_lending.withdraw.failed') : describeRisk(healthFactorSimulation);
  const warning = isOwnerSelected ? fault : strings('earn_lending.other_account');

  // The button is blocked for a busy hook, a wrong account or a withdrawal that the pool would
  // refuse. A high or unknown risk warns but does not block.
  return (
    <Screen
      title={strings('earn_lending.withdraw.title')}
      onBack={goBack}
      footer={
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isLoading={isConfirmDisabled}
          isDisabled={isConfirmDisabled || !isOwnerSelected || isRefused(healthFactorSimulation)}
          onPress={handleConfirm}
          testID={EarnLendingSelectorsIDs.CONFIRM_BUTTON}
        >
          {strings('earn_lending.confirm')}
        </Button>
      }
      testID={EarnLendingSelectorsIDs.WITHDRAW_VIEW}
    >
      <Erc20TokenHero token={token} amount={amount} amountFiat={amountFiat} />
      {warning ? (
        <BannerAlert
          severity={BannerAlertSeverity.Warning}
          description={warning}
          testID={EarnLendingSelectorsIDs.FAILURE}
        />
      ) : null}
      {underlying ? (
        <KeyValueRow
          keyLabel={strings('earn_lending.receive')}
          value={`${formatTokenQuantity(amount, locale)} ${underlying.symbol}`}
        />
      ) : null}
      <KeyValueRow keyLabel={strings('earn_lending.withdraw.network')} value={network} />
      <FeeRow {...withdrawal} />
      <HealthFactorRow {...healthFactorSimulation} />
      <AdvancedDetails {...withdrawal} />
    </Screen>
  );
}

/** The pool refuses a withdrawal of collateral that the debt needs. */
function isRefused({ after, risk }: HealthFactorSimulation): boolean {
  // The order matters: an UNKNOWN simulation has no result to judge, and INFINITE is a marker for
  // no debt that must not be read as a number. After that, '0.98' is refused while exactly '1' is
  // not.
  return risk !== AAVE_WITHDRAWAL_RISKS.UNKNOWN && after !== INFINITE && Number(after) < 1;
}

/**
 * Chooses the banner text for a simulation, or undefined when there is nothing to warn about.
 */
function describeRisk(simulation: HealthFactorSimulation): string | undefined {
  const { risk } = simulation;
  // Checked before the levels, so that a refused withdrawal gets its own text and not the one for
  // its risk level.
  if (isRefused(simulation)) return strings('earn_lending.withdraw.refused');
  if (risk === AAVE_WITHDRAWAL_RISKS.LOW) return undefined;
  if (risk === AAVE_WITHDRAWAL_RISKS.UNKNOWN) return strings('earn_lending.withdraw.unknown_warning');
  // MEDIUM, HIGH and VERY_HIGH are left here. The risk value is part of the text key, so a new
  // level needs a text of that name.
  return strings(`earn_lending.withdraw.risk.${risk}`);
}

/**
 * Estimates the network fee by encoding the withdrawal without sending it. The encoded call goes
 * to useNetworkFee, and a skeleton holds the place until a fee is known.
 */
function FeeRow({ token: { chainId, experience }, amountTokenMinimalUnit }: LendingWithdrawal) {
  const from = useSelector(selectSelectedAccountGroupEvmInternalAccount)?.address as Hex | undefined;
  const coin = useNativeCurrency(chainId);
  const { protocol = '', underlying } = experience.market ?? {};
  // The result stays undefined without a selected account or a matching contract, and then there
  // is no call to estimate. Only from, to and data are passed on, so the estimate does not depend
  // on other fields of the encoded transaction.
  const { value: call } = useAsyncResult(async () => {
    const sdk = EarnSdk.create({ chainId: formatChainIdToDec(chainId), lendingPools });
    const contract = sdk.findLendingContract(protocol, underlying?.address ?? '');
    const encoded = from && (await contract?.encodeWithdrawTransactionData(amountTokenMinimalUnit, from, NO_LIMIT));
    return encoded && { from: encoded.from, to: encoded.to, data: encoded.data };
  }, [from, chainId, amountTokenMinimalUnit]);
  // The fee is in wei. It is shown in fiat if toFiatText gives a text, and otherwise as an amount
  // of the chain's own coin.
  const feeWei = useNetworkFee(chainId, call);
  return (
    <KeyValueRow
      keyLabel={strings('earn_lending.withdraw.fee')}
      keyEndAccessory={
        <InfoButton title={strings('earn_lending.withdraw.fee')}>
          {strings('earn_lending.withdraw.fee_info')}
        </InfoButton>
      }
      value={
        feeWei === undefined ? (
          <Skeleton width={72} height={20} />
        ) : (
          (coin.toFiatText(feeWei) ?? coin.toShortText(feeWei))
        )
      }
    />
  );
}

/**
 * Declared below FeeRow, which is fine because it is read only when the encoding runs, long after
 * the module has loaded.
 */
const NO_LIMIT = { gasLimit: 'none' } as const;

/**
 * Folds away the protocol, written with a capital so that 'aave' reads 'Aave', and the shortened
 * pool address, whose row is dropped when there is none.
 */
function AdvancedDetails({ lendingProtocol, lendingContractAddress }: LendingWithdrawal) {
  return (
    <Accordion
      title={strings('earn_lending.withdraw.advanced')}
      horizontalAlignment={AccordionHeaderHorizontalAlignment.Start}
    >
      <KeyValueRow
        variant={KeyValueRowVariant.Input}
        keyLabel={strings('earn_lending.withdraw.protocol')}
        value={lendingProtocol.charAt(0).toUpperCase() + lendingProtocol.slice(1)}
      />
      {lendingContractAddress ? (
        <KeyValueRow
          variant={KeyValueRowVariant.Input}
          keyLabel={strings('earn_lending.withdraw.pool')}
          value={renderShortAddress(lendingContractAddress)}
          valueTextProps={{ fontFamily: FontFamily.Mono }}
        />
      ) : null}
    </Accordion>
  );
}
