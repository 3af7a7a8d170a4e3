import { getVornTeam } from '~/util/vorn/earning';
import { getCommunityProgress } from './getCommunityProgress';
import { useVornQuery, type VornQuerySubject } from './useVornQuery';

/** Whom the wallet has invited, what they have bought, and how far that is to the next level. */
export function useVornTeam(subject: VornQuerySubject) {
  const result = useVornQuery(subject, 'team', getVornTeam);
  const { teamTiers } = subject.config.teamRules;
  return { ...result, progress: getCommunityProgress(result.data && { ...result.data, teamTiers }) };
}
