import { TraceName } from './names';

/** The steps of onboarding in which the user waits for the app. */
const MACHINE_STEPS: readonly string[] = [
  TraceName.OnboardingOAuthBYOAServerGetAuthTokens,
  TraceName.OnboardingOAuthSeedlessAuthenticate,
  TraceName.OnboardingCtaNavigation,
  TraceName.DiscoverAccounts,
];

export function isMachineStep(name: string): boolean {
  return MACHINE_STEPS.includes(name);
}

/** Sums up how long the user has waited for the app during the current onboarding. */
export class OnboardingMachineTime {
  #totalMs = 0;
  #accountType: string | undefined;

  begin(accountType: unknown): void {
    this.#totalMs = 0;
    this.#accountType = typeof accountType === 'string' ? accountType : undefined;
  }

  add(durationMs: number): void {
    if (Number.isFinite(durationMs) && durationMs > 0) this.#totalMs += durationMs;
  }

  toAttributes(): Record<string, unknown> {
    return { 'onboarding.machine_time_ms': this.#totalMs, 'onboarding.account_type': this.#accountType };
  }
}
