import { expect, it, onTestFinished } from 'vitest';
import { buildSettings } from '~/platform/build-settings';
import { appStartedAt } from '~/reducers/legalNotices';
import type { RootState } from '~/store/types';
import { selectShouldShowPna25Notice, shouldShowNewPrivacyToastSelector } from './legalNotices';

const HOUR_MS = 3_600_000;

it.each([
  { vornUrl: '', isClosed: false, hoursAgo: null, isShown: true },
  { vornUrl: '', isClosed: false, hoursAgo: 23, isShown: true },
  { vornUrl: '', isClosed: false, hoursAgo: 25, isShown: false },
  { vornUrl: '', isClosed: true, hoursAgo: null, isShown: false },
  { vornUrl: 'http://vorn.example', isClosed: false, hoursAgo: null, isShown: false },
])('the privacy toast after $hoursAgo hours, closed $isClosed, at "$vornUrl": $isShown', (facts) => {
  const { vornUrl } = buildSettings;
  onTestFinished(() => void Object.assign(buildSettings, { vornUrl }));
  Object.assign(buildSettings, { vornUrl: facts.vornUrl });
  const legalNotices = {
    newPrivacyPolicyToastClickedOrClosed: facts.isClosed,
    newPrivacyPolicyToastShownDate: facts.hoursAgo && appStartedAt - facts.hoursAgo * HOUR_MS,
  };
  expect(shouldShowNewPrivacyToastSelector({ legalNotices } as RootState)).toBe(facts.isShown);
});

it.each([
  { completedOnboarding: true, isPna25Acknowledged: false, analytics: undefined, isShown: true },
  {
    completedOnboarding: true,
    isPna25Acknowledged: false,
    analytics: { optedIn: true, analyticsId: '1' },
    isShown: true,
  },
  {
    completedOnboarding: true,
    isPna25Acknowledged: false,
    analytics: { optedIn: false, analyticsId: '1' },
    isShown: false,
  },
  {
    completedOnboarding: true,
    isPna25Acknowledged: true,
    analytics: { optedIn: true, analyticsId: '1' },
    isShown: false,
  },
  { completedOnboarding: false, isPna25Acknowledged: false, analytics: undefined, isShown: false },
])('the privacy notice with %o', ({ completedOnboarding, isPna25Acknowledged, analytics, isShown }) => {
  const engine = { backgroundState: { AnalyticsController: analytics } };
  const state = { onboarding: { completedOnboarding }, legalNotices: { isPna25Acknowledged }, engine };
  expect(selectShouldShowPna25Notice(state as unknown as RootState)).toBe(isShown);
});
