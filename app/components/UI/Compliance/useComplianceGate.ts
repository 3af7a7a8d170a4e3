import { selectAreAnyWalletsBlocked as areAnyBlocked, getWalletComplianceStatus } from '@nembra/compliance-controller';
import { isYoungerThan, withTimeLimit } from '@nembra/controller-host';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedAccountGroupWithInternalAccountsAddresses } from '~/selectors/accountTreeController';
import { selectAreAnyWalletsBlocked, selectComplianceEnabled } from '~/selectors/complianceController';
import { AppLogger } from '~/util/logger';
import { useAccessRestrictedModal } from './AccessRestrictedProvider';

const VERDICT_LIFE_MS = 5 * 60_000;
const LONGEST_WAIT_MS = 3_000;

/** Prevents actions of a selected account that the screening has blocked. */
export function useComplianceGate() {
  const { showAccessRestrictedModal } = useAccessRestrictedModal();
  const isEnabled = useSelector(selectComplianceEnabled);
  const addresses = useSelector(selectSelectedAccountGroupWithInternalAccountsAddresses);
  const isBlocked = useSelector(selectAreAnyWalletsBlocked(addresses)) && isEnabled;

  useEffect(() => {
    if (isEnabled) void screen(addresses);
  }, [isEnabled, addresses]);

  return {
    isBlocked,
    /** Runs the action and returns its result, or explains why the account is blocked. */
    async gate<Result>(action: () => Promise<Result>): Promise<Result | undefined> {
      if (isEnabled) {
        await screen(addresses);
        if (areAnyBlocked(addresses)(EngineHolder.context.ComplianceController.state)) {
          showAccessRestrictedModal();
          return undefined;
        }
      }
      return action();
    },
  };
}

/**
 * Refreshes outdated results. When the service does not answer in time the last results apply, and an unchecked address
 * passes.
 */
async function screen(addresses: string[]): Promise<void> {
  const { ComplianceController } = EngineHolder.context;
  const { walletComplianceStatusMap } = ComplianceController.state;
  const outdated = addresses.filter((address) => {
    const status = getWalletComplianceStatus(walletComplianceStatusMap, address);
    return !status || !isYoungerThan(VERDICT_LIFE_MS, status.checkedAt);
  });
  if (outdated.length === 0) return;
  const screening = ComplianceController.checkWalletsCompliance(outdated).catch((error) =>
    AppLogger.error(error, 'The accounts could not be screened'),
  );
  await withTimeLimit(screening, LONGEST_WAIT_MS, () => undefined);
}
