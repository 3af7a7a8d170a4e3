import { useLayoutEffect } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { TextButton } from '../Button/TextButton';
import { HeaderStandard } from '../Header/HeaderStandard';
import { BAR_HEIGHT, STATUS_LINE } from '../Header/topBar';
import { testDrag } from '../testDrag';
import { TOAST_REPLACE_DELAY, TOAST_VISIBILITY_DURATION } from './constants';
import { isSwipedAway } from './isSwipedAway';
import { Toaster } from './Toaster';
import { ToasterOnFirstNeed } from './ToasterOnFirstNeed';
import { dismissToast, holdToasts, restToastsOnBar, toast, withdrawToast } from './toast';

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const top = (title: string) => page.getByText(title).element().getBoundingClientRect().top;

it('does nothing when no toaster is mounted', () => {
  expect(() => toast({ title: 'Nobody' })).not.toThrow();
});

it('shows only the last of several toasts, and not synchronously', async () => {
  await render(<Toaster />);
  toast({ title: 'First' });
  toast({ title: 'Second' });
  expect(page.getByText('Second').elements()).toHaveLength(0);
  await expect.element(page.getByText('Second')).toBeVisible();
  expect(page.getByText('First').elements()).toHaveLength(0);
});

it('shows toasts that were requested before the toaster is mounted', async () => {
  const onDismiss = vi.fn();
  await render(<ToasterOnFirstNeed />);
  toast({ title: 'Withdrawn', onDismiss });
  dismissToast();
  await expect.poll(() => onDismiss).toHaveBeenCalledOnce();
  toast({ title: 'Later' });
  await expect.element(page.getByText('Later')).toBeVisible();
  expect(page.getByText('Withdrawn').elements()).toHaveLength(0);
});

it('replaces a toast at once, and the old one’s timer does not affect the new one', async () => {
  await render(<Toaster />);
  toast({ title: 'Old' });
  await expect.element(page.getByText('Old')).toBeVisible();
  await wait(400);
  const shownAt = Date.now();
  toast({ title: 'New' });
  await expect.poll(() => page.getByText('Old').elements().length).toBe(0);
  await expect.element(page.getByText('New')).toBeVisible();
  expect(Date.now() - shownAt).toBeGreaterThanOrEqual(95);
  // The old toast's timer ends here.
  await wait(TOAST_VISIBILITY_DURATION - 300);
  expect(page.getByText('New').elements()).toHaveLength(1);
  await expect.poll(() => page.getByText('New').elements().length).toBe(0);
});

it('shows a toast that replaces another one while the app is too busy to draw', async () => {
  await render(<Toaster />);
  toast({ title: 'Sending', hasNoTimeout: true });
  await expect.poll(() => top('Sending')).toBeGreaterThan(0);
  // On a phone, a timer that is due runs before the drawing that waits.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  toast({ title: 'Not sent', hasNoTimeout: true });
  vi.advanceTimersByTime(TOAST_REPLACE_DELAY);
  vi.useRealTimers();
  await expect.element(page.getByText('Not sent')).toBeInTheDocument();
  await expect.poll(() => top('Not sent')).toBeGreaterThan(0);
});

it('covers the bar while a page requests it', async () => {
  await render(<Toaster />);
  const release = restToastsOnBar();
  toast({ title: 'On the bar' });
  await expect.poll(() => Math.round(top('On the bar'))).toBeLessThan(STATUS_LINE + BAR_HEIGHT);
  await expect.poll(() => Math.round(top('On the bar'))).toBeGreaterThan(STATUS_LINE);
  release();
  toast({ title: 'Below it' });
  await expect.poll(() => Math.round(top('Below it'))).toBeGreaterThan(STATUS_LINE + BAR_HEIGHT);
});

it.each([
  { size: 'normal', fontSize: '16px', isBelow: false },
  { size: 'doubled', fontSize: '32px', isBelow: true },
])('shows a button beside the text only where both fit: $size text', async ({ fontSize, isBelow }) => {
  await page.viewport(360, 640);
  document.documentElement.style.fontSize = fontSize;
  await render(<Toaster />);
  toast({
    title: 'Transaktion abgeschlossen',
    endAccessory: <TextButton onPress={() => undefined}>Ansehen</TextButton>,
    hasTrailingTextButton: true,
  });
  await expect.element(page.getByText('Ansehen')).toBeVisible();
  const title = document.createRange();
  title.selectNodeContents(page.getByText('Transaktion abgeschlossen').element());
  const words = title.getBoundingClientRect();
  const button = page.getByText('Ansehen').element().getBoundingClientRect();
  expect(button.top >= words.bottom).toBe(isBelow);
  expect(button.left >= words.right).toBe(!isBelow);
  expect(Math.max(words.right, button.right)).toBeLessThanOrEqual(360 - 16);
});

it('keeps back toasts while they are held, and then shows those that are still wanted', async () => {
  await render(<Toaster />);
  const release = holdToasts();
  const replaced = { title: 'Withdrawn first' };
  toast(replaced);
  for (const title of ['One', 'Two', 'Withdrawn']) toast({ title, durationMs: 800 });
  dismissToast();
  withdrawToast(replaced);
  await wait(300);
  expect(page.getByText(/One|Two|Withdrawn/).elements()).toEqual([]);
  release();
  await expect.element(page.getByText('One')).toBeVisible();
  await expect.element(page.getByText('Two')).toBeVisible();
  await wait(900);
  expect(page.getByText('Withdrawn').elements()).toEqual([]);
});

it('leaves the back button uncovered', async () => {
  const onBack = vi.fn();
  await render(
    <>
      <HeaderStandard onBack={onBack} includesTopInset backButtonProps={{ testID: 'back' }} />
      <Toaster />
    </>,
  );
  toast({ title: 'Above', severity: 'success', hasNoTimeout: true });
  await expect.element(page.getByText('Above')).toBeVisible();
  await expect.poll(() => top('Above')).toBeGreaterThan(STATUS_LINE + BAR_HEIGHT);
  await page.getByTestId('back').click();
  expect(onBack).toHaveBeenCalledOnce();
});

it('keeps a toast without time-out until it is replaced', async () => {
  await render(<Toaster />);
  toast({ title: 'Stays', hasNoTimeout: true });
  await expect.element(page.getByText('Stays')).toBeVisible();
  await wait(TOAST_VISIBILITY_DURATION + 900);
  expect(top('Stays')).toBeGreaterThan(0);
});

it('never shows a toast that was dismissed before it could appear', async () => {
  await render(<Toaster />);
  toast({ title: 'Overtaken', hasNoTimeout: true });
  dismissToast();
  await wait(200);
  expect(page.getByText('Overtaken').elements()).toHaveLength(0);
});

it('removes a toast that is drawn but has not begun to enter', async () => {
  await render(<Toaster />);
  const onDismiss = vi.fn();
  toast({ title: 'Earlier', hasNoTimeout: true });
  await expect.poll(() => top('Earlier')).toBeGreaterThan(0);
  toast({ title: 'Too late', hasNoTimeout: true, endAccessory: <Dismisses />, onDismiss });
  await expect.poll(() => onDismiss).toHaveBeenCalledOnce();
  await expect.element(page.getByText('Too late')).not.toBeInTheDocument();
});

it('calls `onDismiss` when the app closes over it', async () => {
  const { unmount } = await render(<Toaster />);
  const onDismiss = vi.fn();
  toast({ title: 'Open', onDismiss });
  await unmount();
  expect(onDismiss).toHaveBeenCalledOnce();
});

it('stays when it is dragged down, and leaves when it is dragged up', async () => {
  await render(<Toaster />);
  toast({ title: 'Swiped', hasNoTimeout: true });
  await expect.poll(() => top('Swiped')).toBeGreaterThan(STATUS_LINE + BAR_HEIGHT + 10);
  await testDrag(page.getByText('Swiped').element(), { y: 60, ms: 100 });
  expect(top('Swiped')).toBeLessThan(STATUS_LINE + BAR_HEIGHT + 30);
  await testDrag(page.getByText('Swiped').element(), { y: -60, ms: 200 });
  await expect.element(page.getByText('Swiped')).not.toBeInTheDocument();
});

it.each([
  { height: 40, translationY: -20, velocityY: -50, isGone: false },
  { height: 40, translationY: -30, velocityY: -50, isGone: true },
  { height: 100, translationY: -30, velocityY: -50, isGone: false },
  { height: 100, translationY: -9, velocityY: -900, isGone: true },
  { height: 100, translationY: -9, velocityY: 900, isGone: false },
])('a toast of $height moved by $translationY at $velocityY: gone $isGone', ({ isGone, ...release }) => {
  expect(isSwipedAway(release)).toBe(isGone);
});

function Dismisses() {
  useLayoutEffect(dismissToast, []);
  return null;
}
