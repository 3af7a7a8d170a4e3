import { MarketInsightsPerpsSection } from '~/components/UI/MarketInsights';
import { WhatsHappeningPerpsSection } from '~/components/UI/WhatsHappening';
import type { Hubs } from '~/util/tables';

export const PERPS_TABLES: Hubs['perps'] = {
  homeSections: { whatsHappening: () => WhatsHappeningPerpsSection },
  marketSections: { insights: () => MarketInsightsPerpsSection },
};
