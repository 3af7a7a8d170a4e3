/*
 * Shows the network fee of a transaction or a batch in one of four forms. Until a gas limit is
 * known there is a skeleton; after that, sponsorship comes before a selected fee token, and that
 * before the plain fee in the network's coin. The plain form alone offers the fee editor, the
 * speed and the highest possible fee. The sponsored and token forms add the rows about an account
 * upgrade, as a relay may be involved there.
 */
import { Icon, IconColor, Tag, TagSeverity, Touchable, useTailwind } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { useConfirmationContext } from '../ConfirmationContext';
import { useTransactionBatchesMetadata, useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { InfoRow, InfoRowSkeleton, InfoRowVariant } from '../rows/InfoRow';
import { InfoSection } from '../rows/InfoSection';
import { CostValue } from '../rows/InfoValue';
import { ConfirmationRowComponentIDs, GasFeeModalSelectorsIDs } from '../testIds';
import { GasFeeModal } from './editor/GasFeeModal';
import { GasFeeTokenRow } from './GasFeeTokenButton';
import { GasSpeed } from './GasSpeed';
import { useIsGasSponsored } from './gasless';
import { RelayUpgradeRows } from './RelayUpgradeRows';
import { type FeeCalculations, useFeeCalculations, useFeeCalculationsTransactionBatch } from './useFeeCalculations';
import { useSelectedGasFeeToken } from './useGasFeeToken';

/**
 * A fee limit this many times the estimate is more than the usual reserve for rising prices, and is shown beside it.
 */
const NOTABLE_LIMIT_FACTOR = 4n;

export function NetworkFeeDetailsRow({ disableUpdate = false }: { disableUpdate?: boolean }) {
  const transaction = useTransactionMetadataRequest();
  const batch = useTransactionBatchesMetadata();
  const { showSheet, isAnswering } = useConfirmationContext();
  const single = useFeeCalculations(transaction);
  const batched = useFeeCalculationsTransactionBatch(batch);
  // Both calculations run on every render because hooks may not be conditional; a batch takes
  // precedence over a transaction.
  const fee = batch ? batched : single;
  const isSponsored = useIsGasSponsored();
  const feeToken = useSelectedGasFeeToken();
  // The batch's gas limit is looked at first, then the transaction's. This return must stay below
  // the hooks, or their order would change once the gas arrives.
  if (!(batch?.gas ?? transaction?.txParams.gas)) return <GasFeesDetailsRowSkeleton />;

  const label = strings('confirm.label.network_fee');
  if (isSponsored) {
    return (
      <InfoSection testID={ConfirmationRowComponentIDs.GAS_FEES_DETAILS}>
        <InfoRow label={label}>
          <PaidByNembra />
        </InfoRow>
        <RelayUpgradeRows />
      </InfoSection>
    );
  }
  // The amount is in the token here, so the limit in the network's coin is left out. With updates
  // disabled, the token can be seen but not changed.
  if (feeToken) {
    return (
      <InfoSection testID={ConfirmationRowComponentIDs.GAS_FEES_DETAILS}>
        <AlertRow field={RowAlertKey.EstimatedFee} label={label}>
          <CostValue fiat={feeToken.amountFiat} native={`${feeToken.amountFormatted} ${feeToken.symbol}`} />
        </AlertRow>
        {disableUpdate ? null : <GasFeeTokenRow />}
        <RelayUpgradeRows />
      </InfoSection>
    );
  }
  // The fee can be pressed if there is a transaction, updates are allowed and no answer is under
  // way; otherwise the same figures are plain. The highest fee appears strictly above the factor:
  // for an estimate of 10 wei, a limit of 40 adds no row, but 41 does.
  return (
    <InfoSection testID={ConfirmationRowComponentIDs.GAS_FEES_DETAILS}>
      <AlertRow
        field={RowAlertKey.EstimatedFee}
        label={label}
        detail={transaction && <GasSpeed transactionId={transaction.id} />}
      >
        {transaction && !disableUpdate && !isAnswering ? (
          <ClickableEstimationInfo feeCalculations={fee} onPress={() => showSheet(<GasFeeModal />)} />
        ) : (
          <EstimationInfo feeCalculations={fee} />
        )}
      </AlertRow>
      {fee.maxFeeWei > fee.estimatedFeeWei * NOTABLE_LIMIT_FACTOR ? (
        <InfoRow label={strings('confirm.fee.at_most')} rowVariant={InfoRowVariant.Small}>
          {fee.maxFeeFiat ?? fee.maxFeeNative}
        </InfoRow>
      ) : null}
      {disableUpdate ? null : <GasFeeTokenRow />}
    </InfoSection>
  );
}

export function GasFeesDetailsRowSkeleton() {
  return (
    <InfoSection>
      <InfoRowSkeleton />
      <InfoRowSkeleton />
    </InfoSection>
  );
}

function EstimationInfo({ feeCalculations }: { feeCalculations: FeeCalculations }) {
  return <CostValue fiat={feeCalculations.estimatedFeeFiat} native={feeCalculations.estimatedFeeNative} />;
}

function ClickableEstimationInfo({
  feeCalculations,
  onPress,
}: {
  feeCalculations: FeeCalculations;
  onPress: () => void;
}) {
  const tw = useTailwind();
  // The spoken label names a single amount: fiat if there is a rate, or else the network's coin.
  const fee = feeCalculations.estimatedFeeFiat ?? feeCalculations.estimatedFeeNative;
  return (
    <Touchable
      accessibilityRole="button"
      accessibilityLabel={strings('confirm.fee.edit', { fee })}
      onPress={onPress}
      style={tw('min-h-11 shrink flex-row items-center gap-3')}
      testID={GasFeeModalSelectorsIDs.EDIT_BUTTON}
    >
      <Icon name="Edit" color={IconColor.PrimaryDefault} />
      <EstimationInfo feeCalculations={feeCalculations} />
    </Touchable>
  );
}

/**
 * Fills the value side of the row, so a sponsored fee has no figure.
 */
function PaidByNembra() {
  return (
    <Tag severity={TagSeverity.Success} testID="paid-by-nembra">
      {strings('transactions.paid_by_nembra')}
    </Tag>
  );
}
