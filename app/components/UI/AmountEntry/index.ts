export { AmountFigure } from './AmountFigure';
export { AmountKeyboard } from './AmountKeyboard';
export { AmountPercentKeypad } from './AmountPercentKeypad';
export { BalanceRuler } from './BalanceRuler';
export { Keypad, type KeypadChange } from './Keypad';
export { type KeypadKey, Keys } from './pressKey';
export { percentAmounts, type QuickAmount, QuickAmounts } from './QuickAmounts';
export { useKeyHeights } from './useKeyHeights';
