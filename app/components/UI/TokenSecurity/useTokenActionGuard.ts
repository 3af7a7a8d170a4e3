/*
 * Decides whether a token action runs at once, opens the warning sheet or is blocked. The returned
 * function checks the location block first, then the rating already at hand, and asks the query
 * cache only when that rating is loading or failed. The answer passes through warnOrRun, which
 * either runs the action or hands it to the sheet as onProceed. A ref with the current token and
 * block state lets the delayed answer notice that the screen has changed.
 */
import { type TokenSecurityData, UNREADABLE_VERDICT } from '@nembra/api-platform-client';
import { withTimeLimit } from '@nembra/controller-host';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { useLayoutEffect, useRef, useState } from 'react';
import { SECOND } from '~/constants/time';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { TokenRecord } from '~/util/assets';
import { getResultTypeConfig, isUnsafeResultType } from './resultTypes';
import { describeVerdictQuery } from './useTokenListSecurityBadgeQuery';
import type { TokenSecurity } from './useTokenSecurityData';

type GuardedToken = Pick<TokenRecord, 'address' | 'chainId' | 'name' | 'symbol'> & { assetId: string | undefined };

/** Takes the action, the source for analytics, and a callback that runs just before the action. */
export type GuardTokenAction = (action: () => void, source: string, beforeAction?: () => void) => void;

/**
 * The longest a press waits for a rating before it is treated as unreadable.
 */
const PATIENCE_MS = 5 * SECOND;

/**
 * Guards actions on a token: warns when it is not rated safe, waits for a rating that is still loading, and says so
 * when it cannot be read.
 */
export function useTokenActionGuard({
  token,
  security,
  isBlocked,
  onBlocked,
}: {
  token: GuardedToken;
  security: TokenSecurity;
  /** The token is restricted in the user's location. `onBlocked` explains it. */
  isBlocked: boolean;
  onBlocked: () => void;
}): { guardTokenAction: GuardTokenAction; isChecking: boolean } {
  const { isFocused, navigate } = useNavigation<NavigationReference & { isFocused(): boolean }>();
  const queryClient = useQueryClient();
  const [isChecking, setChecking] = useState(false);
  const shown = useRef({ assetId: token.assetId, isBlocked });
  // Without a dependency list this runs after each commit. The callback of a pending check would
  // otherwise see only the values from the render in which the user pressed.
  useLayoutEffect(() => {
    shown.current = { assetId: token.assetId, isBlocked };
  });

  const warnOrRun = (verdict: Verdict | null, source: string, run: () => void) => {
    const { icon, iconColor, sheetTitle, getSheetDescription } = getResultTypeConfig(verdict?.resultType);
    // No rating, a good rating or missing sheet texts all run the action directly.
    if (!verdict || !isUnsafeResultType(verdict.resultType) || !sheetTitle || !getSheetDescription) return run();
    const tokenSymbol = token.symbol || token.name || '';
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
      screen: RouteNames.MODAL.SECURITY_BADGE_BOTTOM_SHEET,
      params: {
        icon,
        iconColor,
        title: sheetTitle,
        description: getSheetDescription(tokenSymbol),
        onProceed: run,
        source,
        severity: verdict.resultType,
        tokenAddress: token.address,
        chainId: token.chainId,
        tokenSymbol,
        features: verdict.features,
      },
    });
  };

  const guardTokenAction: GuardTokenAction = (action, source, beforeAction) => {
    if (isBlocked) return onBlocked();
    // beforeAction is tied to the action, so it does not run when the user backs out of the sheet.
    const run = () => {
      beforeAction?.();
      action();
    };
    const { securityData, isLoading, error } = security;
    if (securityData) return warnOrRun(securityData, source, run);
    // Finished without data or error means the token has no rating, and without an id there is
    // nothing to ask for. Both run the action unwarned.
    if ((!isLoading && !error) || !token.assetId) return run();
    // Further presses during a check are dropped, so one wait cannot run the action twice.
    if (isChecking) return;

    setChecking(true);
    const { assetId } = token;
    // The query key is the one the badge query uses, so a request already under way is shared.
    // Failure and timeout both become UNREADABLE, which leads to the warning sheet.
    void withTimeLimit<Verdict | null, Verdict>(
      queryClient.fetchQuery(describeVerdictQuery(assetId)).catch(() => UNREADABLE),
      PATIENCE_MS,
      () => UNREADABLE,
    ).then((verdict) => {
      // Cleared before the early return below, or the guard would ignore presses from then on.
      setChecking(false);
      // Do not continue when the user has left the screen or opened another token.
      if (!isFocused() || shown.current.assetId !== assetId) return;
      // The location may have become known during the wait, so the block is checked again.
      if (shown.current.isBlocked) onBlocked();
      else warnOrRun(verdict, source, run);
    });
  };
  return { guardTokenAction, isChecking };
}

type Verdict = Pick<TokenSecurityData, 'resultType' | 'features'>;

/**
 * Counts as unsafe and has sheet texts, so it warns, but with no findings to list.
 */
const UNREADABLE: Verdict = { resultType: UNREADABLE_VERDICT, features: [] };
