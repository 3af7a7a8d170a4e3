/*
 * Shows a token's balance and its fiat value in a list row, or a mask for both in privacy mode.
 */
import { ListItem, maskOf, SensitiveTextLength } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { EarnToken } from './earnTokens/types';

/**
 * The length is fixed, so the mask gives no hint of how large the amount is.
 */
const MASK = maskOf(SensitiveTextLength.Short);

/** How much of a token is already earning. */
export function EarnTokenRow({ title, token, testID }: { title: string; token: EarnToken; testID: string }) {
  const isHidden = useSelector(selectPrivacyMode);
  return (
    <ListItem
      title={title}
      value={isHidden ? MASK : token.balanceFormatted}
      subvalue={isHidden ? MASK : token.balanceFiat}
      testID={testID}
    />
  );
}
