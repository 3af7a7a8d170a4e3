import { useEffect } from 'react';
import { expect, it, vi } from 'vitest';
import { render } from 'vitest-browser-react';
// The phone's form: a browser takes another.
import { DateTimePicker } from './index.tsx';

const dialog = vi.hoisted(() => ({ open: vi.fn(), choose: (_date: Date) => {} }));

/** The Android form of the library, as far as it opens its dialog. */
vi.mock('@react-native-community/datetimepicker', () => ({
  default: ({ value, onValueChange, onDismiss }: FakeProps) => {
    const proposed = value.getTime();
    // biome-ignore lint/correctness/useExhaustiveDependencies: the library opens its dialog anew for each of these
    useEffect(() => {
      dialog.open(proposed);
      dialog.choose = (date) => onValueChange({}, date);
    }, [onValueChange, onDismiss, proposed]);
    return null;
  },
}));

type FakeProps = { value: Date; onValueChange(event: object, date: Date): void; onDismiss(): void };

it('an open calendar stays where its user has turned to while the screen behind it is drawn anew', async () => {
  const [first, latest] = [vi.fn(), vi.fn()];
  const screen = await render(<DateTimePicker mode="date" value={new Date(2000, 0, 1)} onChange={first} />);
  await screen.rerender(<DateTimePicker mode="date" value={new Date(2001, 0, 1)} onChange={latest} />);
  expect(dialog.open).toHaveBeenCalledOnce();

  const birthday = new Date(1984, 4, 6);
  dialog.choose(birthday);
  expect(latest).toHaveBeenCalledWith({ type: 'set' }, birthday);
  expect(first).not.toHaveBeenCalled();
});
