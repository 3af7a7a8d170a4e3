import { MarketInsightsPerpsSection } from '~/components/UI/MarketInsights';
import { PerpsTradingCompetitionBanner } from '~/components/UI/Rewards';
import { WhatsHappeningPerpsSection } from '~/components/UI/WhatsHappening';
import type { Hubs } from '~/util/tables';

export const PERPS_TABLES: Hubs['perps'] = {
  homeSections: {
    competition: () => PerpsTradingCompetitionBanner,
    whatsHappening: () => WhatsHappeningPerpsSection,
  },
  marketSections: { insights: () => MarketInsightsPerpsSection },
};
