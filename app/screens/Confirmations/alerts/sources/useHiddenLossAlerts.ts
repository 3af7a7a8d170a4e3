/*
 * Checks each call that a site requests for losses and describes every kind of loss as a danger
 * alert. Requests that do not come from a site give an empty list. The search itself is done by
 * `findHiddenLoss`, which is told the chain and the user's own addresses; the code here words the
 * findings and merges repeated ones.
 */
import { renderShortAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { isDappOrigin } from '~/util/origins';
import { useConfirmationRequest } from '../../request/useConfirmationRequest';
import { useRequestedCalls } from '../../request/useRequestedCalls';
import { findHiddenLoss, type HiddenLoss } from '../findHiddenLoss';
import { type Alert, AlertKeys, Severity } from '../types';

/** Alerts about losses in a site's calls that the simulation does not show. */
export function useHiddenLossAlerts(): Alert[] {
  const { chainId, origin } = useConfirmationRequest();
  const ownAddresses = useSelector(selectInternalAccounts).map(({ address }) => address);
  const calls = useRequestedCalls();
  if (!isDappOrigin(origin)) return [];
  // A call without a loss becomes an empty list, which `flatMap` drops.
  const alerts = calls.flatMap((call) => findHiddenLoss(call, { chainId, ownAddresses }) ?? []).map(describeLoss);
  // Each alert is shown once, even if several steps cause it.
  return [...new Map(alerts.map((alert) => [alert.key, alert])).values()];
}

/**
 * The key decides what counts as a repeat. Orders and smart wallet calls have fixed keys, so each
 * kind appears once.
 */
function describeLoss(loss: HiddenLoss): Alert {
  if (loss.kind === 'order') {
    return {
      key: AlertKeys.UnseenOrder,
      severity: Severity.Danger,
      title: strings('alert_system.unseen_order.title'),
      message: strings('alert_system.unseen_order.message'),
    };
  }
  if (loss.kind === 'smartWallet') {
    return {
      key: AlertKeys.SignedHash,
      severity: Severity.Danger,
      title: strings('alert_system.signed_hash.title'),
      message: strings('alert_system.signed_hash.of_call'),
    };
  }
  // The owner is part of the key, so stakes of two owners give two alerts. Lower-casing merges one
  // owner written in different cases.
  return {
    key: `${AlertKeys.StakeOfAnother}_${loss.owner.toLowerCase()}`,
    severity: Severity.Danger,
    title: strings('alert_system.stake_of_another.title'),
    message: strings('alert_system.stake_of_another.message', { address: renderShortAddress(loss.owner) }),
  };
}
