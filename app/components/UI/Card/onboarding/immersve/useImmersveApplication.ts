import {
  CardProviderError,
  CardProviderErrorCode,
  deriveNextImmersveAction,
  isAnswerLost,
  readCardFeatureFlag,
  readSpendingPrerequisites,
  resolveImmersveFundingSourceId,
} from '@nembra/card-controller';
import { useQuery } from '@tanstack/react-query';
import { EngineHolder } from '~/core/Engine/holder';
import { buildSettings } from '~/platform/build-settings';

/** The address at which the issuer's identity check ends. The wallet recognises it, and never opens it. */
export const KYC_REDIRECT_URL = `https://${buildSettings.universalLinkHost}/card-onboarding`;

const getFundingSourceId = () => {
  const { CardController, RemoteFeatureFlagController } = EngineHolder.context;
  const flag = readCardFeatureFlag(RemoteFeatureFlagController.state.remoteFeatureFlags);
  return resolveImmersveFundingSourceId({ fundingChannelId: flag?.immersve?.fundingChannelId }, CardController);
};

/** Returns what the issuer needs next from a signed-in user. Polled while only the issuer has something to do. */
export const useNextImmersveAction = () =>
  useQuery({
    queryKey: ['card', 'onboarding', 'immersve'],
    queryFn: async () => {
      const { CardController } = EngineHolder.context;
      const kycRegion = CardController.state.selectedCountry ?? '';
      const options = { kycRedirectUrl: KYC_REDIRECT_URL, kycRegion };
      const answer = await CardController.getSpendingPrerequisites(await getFundingSourceId(), options);
      return deriveNextImmersveAction(readSpendingPrerequisites(answer));
    },
    staleTime: 0,
    refetchInterval: ({ state }) => (state.data?.type === 'pending' ? 3000 : false),
  });

/** Creates a card for the applicant, unless there is one already. */
export async function ensureImmersveCard(): Promise<void> {
  const { CardController } = EngineHolder.context;
  if (!(await hasCard())) {
    await CardController.createCard({ fundingSourceId: await getFundingSourceId() }).catch(async (error) => {
      if (!isAnswerLost(error) || !(await hasCard())) throw error;
    });
  }
  CardController.invalidateFetch();
  await CardController.fetchCardHomeData({ force: true });
}

const hasCard = () =>
  EngineHolder.context.CardController.getCardDetails().then(
    () => true,
    (error) => {
      if (error instanceof CardProviderError && error.code === CardProviderErrorCode.NoCard) return false;
      throw error;
    },
  );
