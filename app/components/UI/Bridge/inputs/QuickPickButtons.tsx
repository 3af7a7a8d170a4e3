import { QuickAmounts } from '~/components/UI/AmountEntry';

/** The label must be unique within a row, because it is the key. */
export type QuickPickOption = { label: string; onPress: () => void };

export const QuickPickButtons = ({ show, options }: { show: boolean; options: readonly QuickPickOption[] }) =>
  show ? <QuickAmounts amounts={options} /> : null;
