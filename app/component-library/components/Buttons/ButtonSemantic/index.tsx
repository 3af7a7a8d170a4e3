/*
 * Colours a button by the meaning of a choice instead of by a variant. The severity leads to a
 * role, the role to theme keys, and `ButtonBase` draws the result.
 */
import { useThemeColors } from '@nembra/design-system';
import { ButtonBase } from '../Button';
import { pickColors } from '../Button/pickColors';
import type { ButtonBaseProps } from '../Button/types';

export const ButtonSemanticSeverity = { Success: 'Success', Danger: 'Danger' } as const;
export type ButtonSemanticSeverity = (typeof ButtonSemanticSeverity)[keyof typeof ButtonSemanticSeverity];

const ROLE: Record<ButtonSemanticSeverity, string> = { Success: 'success', Danger: 'error' };

/**
 * Both flags are left out because `severity` alone decides the colours.
 */
type ButtonSemanticProps = Omit<ButtonBaseProps, 'isDanger' | 'isInverse'> & {
  severity: ButtonSemanticSeverity;
};

/** One of two opposite choices, such as a bet on a rise or on a fall. */
export function ButtonSemantic({ severity, ...props }: ButtonSemanticProps) {
  const theme = useThemeColors();
  const role = ROLE[severity];
  // `Danger` has the role 'error', so its keys are 'error-muted' for the fill and 'error-default'
  // for the label.
  const colors = props.isDisabled
    ? pickColors(theme, 'background-muted', 'background-muted', 'text-muted')
    : pickColors(theme, `${role}-muted`, 'background-pressed', `${role}-default`);
  return <ButtonBase {...props} colors={colors} />;
}
