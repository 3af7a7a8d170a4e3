import { createCardOnboardingStore, createCardTokenStore } from '@nembra/card-controller';
import { secureStorage } from '~/platform/secure-storage';

/** The keys to the user's card account, one set for each issuer. */
export const cardTokenStore = createCardTokenStore(secureStorage);

/** Where an application for a card stands, so that it goes on there after the app was closed. */
export const cardOnboardingStore = createCardOnboardingStore(secureStorage);
