import { getVornTeam } from '~/util/vorn/earning';
import { getCommunityProgress } from './getCommunityProgress';
import { useVornQuery, type VornQuerySubject } from './useVornQuery';

/** The members that the wallet has invited, their purchases, and the progress to the next level. */
export function useVornTeam(subject: VornQuerySubject) {
  const result = useVornQuery(subject, 'team', getVornTeam);
  const { teamTiers } = subject.config.teamRules;
  return { ...result, progress: getCommunityProgress(result.data && { ...result.data, teamTiers }) };
}
