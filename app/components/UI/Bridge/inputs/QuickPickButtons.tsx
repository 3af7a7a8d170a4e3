import { QuickAmounts } from '~/components/UI/AmountEntry';

/** The label tells one button of a row from another. */
export type QuickPickOption = { label: string; onPress: () => void };

/** Amounts that one press enters. */
export const QuickPickButtons = ({ show, options }: { show: boolean; options: readonly QuickPickOption[] }) =>
  show ? <QuickAmounts amounts={options} /> : null;
