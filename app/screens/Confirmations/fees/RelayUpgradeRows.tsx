/*
 * Asks whether the sender's account must be upgraded before a relay can act for it, and names the
 * contract that would then run it.
 */
import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { strings } from '~/locales/i18n';
import { Name } from '../names/Name';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { InfoRow } from '../rows/InfoRow';
import { useGaslessSupportedSmartTransactions } from './gasless';

/** Says that the account will become a smart account: a relay that pays the fee needs one. */
export function RelayUpgradeRows() {
  const { chainId, isGasFeeSponsored, selectedGasFeeToken, txParams } = useTransactionMetadataRequest() ?? {};
  const bundle = useGaslessSupportedSmartTransactions();
  // A pending check counts as support, so the rows do not appear briefly and vanish again.
  const isPaidInBundle = bundle.pending || bundle.isSupported;
  // Sponsorship is enough by itself, whereas a fee token counts only if no bundle can pay.
  const isDelegated = isGasFeeSponsored || (selectedGasFeeToken !== undefined && !isPaidInBundle);
  // Without a sender the lookup below ends at once, so other transactions cause no request.
  const from = isDelegated ? txParams?.from : undefined;
  const { value: contract } = useAsyncResult(async () => {
    if (!from || !chainId) return undefined;
    const request = { address: from, chainIds: [chainId] };
    const [support] = await Engine.context.TransactionController.isAtomicBatchSupported(request);
    // An account that already supports batches needs no upgrade, hence no contract and no rows.
    return support?.isSupported ? undefined : support?.upgradeContractAddress;
  }, [chainId, from]);
  if (!contract) return null;
  return (
    <>
      <InfoRow label={strings('confirm.account_type.becomes')}>{strings('confirm.account_type.smart')}</InfoRow>
      <InfoRow label={strings('confirm.account_type.run_by')}>
        <Name address={contract} />
      </InfoRow>
    </>
  );
}
