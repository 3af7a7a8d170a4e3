/*
 * Loads up to fifty benefits for the current subscription through the shared resource hook and
 * passes on its other fields.
 */
import { correctedNow } from '@nembra/controller-host';
import type { BenefitsRecord } from '@nembra/rewards-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { useRewardsResource } from '../hooks/useRewardsResource';

const MOST = 50;
const load = (subscriptionId: string) =>
  EngineHolder.controllerMessenger.call('RewardsController:getBenefits', subscriptionId, MOST);

/** Returns the partners' benefits for members. */
export function useBenefits() {
  const { data, ...resource } = useRewardsResource<BenefitsRecord>(load);
  // Benefits without an end date stay. An unreadable date parses to NaN, fails the comparison and
  // is dropped.
  const benefits = data?.benefits.filter(({ endDate }) => !endDate || Date.parse(endDate) > correctedNow());
  return { ...resource, benefits };
}
