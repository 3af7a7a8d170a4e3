import type { Work } from './PlayedPhone';
import type { StartPoint } from './startPoints';

/**
 * How much a start may ask of the phone's script engine until each of its ends. The instructions of the engine itself can be
 * counted on no machine but its own, and these stand for most of them.
 */
export const MOST_WORK: Record<StartPoint, Work> = {
  onboarding: { modulesDefined: 1850, addressesParsed: 5, storeChangesTold: 12, drawings: 8 },
  login: { modulesDefined: 1650, addressesParsed: 5, storeChangesTold: 10, drawings: 5 },
  home: { modulesDefined: 2450, addressesParsed: 15, storeChangesTold: 20, drawings: 15 },
};
