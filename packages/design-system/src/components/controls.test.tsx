import { useState } from 'react';
import { describe, expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import {
  AvatarBase,
  AvatarToken,
  BadgeCount,
  Button,
  ButtonIcon,
  ButtonRow,
  CopyButton,
  HelpText,
  ListItem,
  SectionHeader,
  Slider,
  Switch,
  TabEmptyState,
  Text,
  TextColor,
  Theme,
  ThemeProvider,
  TitleStandard,
  Toaster,
  useTheme,
} from '../index';

const colorOf = (element: Element) => getComputedStyle(element).color;

describe('a button', () => {
  it('shows that it is loading and ignores presses meanwhile', async () => {
    const onPress = vi.fn();
    await render(
      <Button isLoading onPress={onPress}>
        Pay
      </Button>,
    );
    const button = page.getByRole('button').element();
    expect(button.getAttribute('aria-busy')).toBe('true');
    (button as HTMLElement).click();
    expect(onPress).not.toHaveBeenCalled();
  });

  it('has a touch area of at least 44 points, whatever its drawn size', async () => {
    const onPress = vi.fn();
    await render(
      <div style={{ padding: 40 }}>
        <ButtonIcon iconName="Close" size="sm" accessibilityLabel="Close" onPress={onPress} />
      </div>,
    );
    const { left, top } = page.getByRole('button', { name: 'Close' }).element().getBoundingClientRect();
    const hit = document.elementFromPoint(left - 9, top - 9);
    expect(page.getByRole('button').element().contains(hit)).toBe(true);
  });

  it.each([
    { label: 'Skip', isBeside: true },
    { label: 'Überspringen und fortfahren', isBeside: false },
  ])('lies beside the next one if its label fits: $label', async ({ label, isBeside }) => {
    await render(
      <div style={{ width: 280 }}>
        <ButtonRow>
          <Button isFullWidth>{label}</Button>
          <Button isFullWidth>Trade</Button>
        </ButtonRow>
      </div>,
    );
    const [first, second] = page
      .getByRole('button')
      .elements()
      .map((button) => button.getBoundingClientRect());
    expect(first?.width).toBeCloseTo(second?.width ?? 0, 0);
    expect(first?.top === second?.top).toBe(isBeside);
  });

  it('answers the keyboard', async () => {
    const onPress = vi.fn();
    await render(<Button onPress={onPress}>Pay</Button>);
    await userEvent.keyboard('{Tab}{Enter}');
    expect(onPress).toHaveBeenCalledTimes(1);
    expect(getComputedStyle(page.getByRole('button').element()).outlineStyle).not.toBe('none');
  });
});

it('shows the switch’s given state, and only reports changes', async () => {
  const onValueChange = vi.fn();
  await render(
    <>
      <Switch label="Fingerprint" isOn={false} onValueChange={onValueChange} />
      <Switch label="Off limits" isOn isDisabled onValueChange={onValueChange} />
    </>,
  );
  const control = page.getByRole('switch', { name: 'Fingerprint' });
  await control.click();
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith(true);
  expect(control.element().getAttribute('aria-checked')).toBe('false');
  const disabled = page.getByRole('switch', { name: 'Off limits' }).element() as HTMLElement;
  disabled.click();
  expect(disabled.getAttribute('aria-disabled')).toBe('true');
  expect(onValueChange).toHaveBeenCalledTimes(1);
});

it('flips a switch with the space bar, once', async () => {
  const onValueChange = vi.fn();
  await render(<Switch label="Fingerprint" isOn={false} onValueChange={onValueChange} />);
  await userEvent.keyboard('{Tab} ');
  expect(onValueChange).toHaveBeenCalledExactlyOnceWith(true);
});

it('moves the slider by keyboard within its range', async () => {
  const onValueChange = vi.fn();
  await render(<OwnedSlider onValueChange={onValueChange} />);
  (page.getByRole('slider').element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowLeft}');
  expect(onValueChange.mock.calls.flat()).toEqual([39, 40, 39]);
});

it('shows a tick only for the text that was copied', async () => {
  let finish = () => {};
  const onCopy = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
  const button = (text: string) => <CopyButton copyText={text} onCopy={onCopy} accessibilityLabel="Copy" />;
  const screen = await render(button('0xaa'));
  const drawing = () => screen.container.querySelector('path')?.getAttribute('d');
  const before = drawing();
  await page.getByRole('button').click();
  expect(onCopy).toHaveBeenCalledWith('0xaa');
  expect(drawing()).toBe(before);
  finish();
  await expect.poll(drawing).not.toBe(before);
  await screen.rerender(button('0xbb'));
  expect(drawing()).toBe(before);
});

it('shows an error when copying failed', async () => {
  await render(
    <>
      <Toaster />
      <CopyButton copyText="0xaa" onCopy={() => Promise.reject(new Error('refused'))} accessibilityLabel="Copy" />
    </>,
  );
  await page.getByRole('button').click();
  await expect.element(page.getByText("Couldn't copy. Try again.")).toBeVisible();
  expect(page.getByRole('button').element().ariaLabel).toBe('Copy');
});

it('gives a reused row its own picture after another one failed', async () => {
  const avatar = (uri: string) => <AvatarToken name="Ether" src={{ uri }} testID="avatar" />;
  const screen = await render(avatar('data:image/png;base64,AAAA'));
  await expect.element(page.getByText('E')).toBeVisible();
  const pixel = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=';
  await screen.rerender(avatar(pixel));
  expect(page.getByText('E').elements()).toHaveLength(0);
});

it.each([
  { props: { count: 99 }, text: '99' },
  { props: { count: 100 }, text: '99+' },
  { props: { count: 10, max: 9 }, text: '9+' },
])('counts $props as $text', async ({ props, text }) => {
  const screen = await render(<BadgeCount {...props} />);
  expect(screen.container.textContent).toBe(text);
});

it('draws the letters of an avatar before its children, and nothing for an empty text', async () => {
  const screen = await render(
    <>
      <AvatarBase fallbackText="ab">
        <Text>child</Text>
      </AvatarBase>
      <AvatarBase fallbackText="">
        <Text>second</Text>
      </AvatarBase>
    </>,
  );
  expect(screen.container.textContent).toBe('absecond');
});

it('colours a help text by its severity, and shows an icon only with one', async () => {
  const screen = await render(
    <>
      <HelpText severity="danger" color={TextColor.SuccessDefault} showIcon testID="row">
        Wrong
      </HelpText>
      <HelpText color={TextColor.SuccessDefault} showIcon testID="plain">
        Fine
      </HelpText>
    </>,
  );
  expect(colorOf(page.getByText('Wrong').element())).toBe('rgb(207, 47, 63)');
  expect(page.getByTestId('row').element().querySelector('svg')).not.toBeNull();
  expect(page.getByTestId('plain').element().textContent).toBe('Fine');
  expect(screen.container.querySelectorAll('svg')).toHaveLength(1);
});

it('hides the accessory of a title behind its label', async () => {
  const screen = await render(<TitleStandard title="Title" bottomLabel="label" bottomAccessory="accessory" />);
  expect(screen.container.textContent).toBe('Titlelabel');
});

it('wraps a section’s long title, but not the text beside it', async () => {
  const height = (text: string) => page.getByText(text).element().getBoundingClientRect().height;
  await render(
    <div style={{ width: 240 }}>
      <SectionHeader title="What your tokens could earn" endAccessory={<Text>View all</Text>} />
      <SectionHeader title="Tokens" endAccessory={<Text>One line</Text>} />
    </div>,
  );
  expect(height('View all')).toBe(height('One line'));
});

it('shows the next step of an empty tab only when there is one', async () => {
  await render(<TabEmptyState description="Nothing yet" actionButtonText="Receive" />);
  expect(page.getByRole('button').elements()).toHaveLength(0);
});

it('marks the selected row for screen readers', async () => {
  await render(<ListItem title="Normal" isSelected onPress={() => undefined} />);
  expect(page.getByRole('radio', { name: 'Normal' }).element().getAttribute('aria-checked')).toBe('true');
});

it('gives a subtree one theme', async () => {
  const screen = await render(
    <ThemeProvider theme={Theme.Dark}>
      <Appearance />
    </ThemeProvider>,
  );
  expect(screen.container.textContent).toBe('dark');
});

it('redraws a row or a button only when it or the theme has changed', async () => {
  // Every render reads these props.
  const onRead = vi.fn();
  const textProps = Object.defineProperty({}, 'numberOfLines', { enumerable: true, get: onRead });
  const onPress = () => undefined;
  const parent = (theme: Theme) => (
    <ThemeProvider theme={theme}>
      <ListItem title="Ether" value="$1.00" titleProps={textProps} onPress={onPress} />
      <Button textProps={textProps} onPress={onPress}>
        Pay
      </Button>
    </ThemeProvider>
  );
  const screen = await render(parent(Theme.Dark));
  onRead.mockClear();
  await screen.rerender(parent(Theme.Dark));
  expect(onRead).not.toHaveBeenCalled();
  await screen.rerender(parent(Theme.Light));
  expect(onRead).toHaveBeenCalled();
});

function OwnedSlider({ onValueChange }: { onValueChange: (value: number) => void }) {
  const [value, setValue] = useState(38);
  const change = (next: number) => {
    onValueChange(next);
    setValue(next);
  };
  return <Slider accessibilityLabel="Leverage" value={value} maximumValue={40} onValueChange={change} />;
}

function Appearance() {
  return useTheme().themeAppearance;
}
