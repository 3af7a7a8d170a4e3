import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { testDrag } from '../testDrag';
import { TOAST_VISIBILITY_DURATION } from './constants';
import { Toaster } from './Toaster';
import { toast } from './toast';

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const top = (title: string) => page.getByText(title).element().getBoundingClientRect().top;

it('asks for nothing where no toaster is mounted', () => {
  expect(() => toast({ title: 'Nobody' })).not.toThrow();
});

it('shows only the last of several toasts, not within the call', async () => {
  await render(<Toaster />);
  toast({ title: 'First' });
  toast({ title: 'Second' });
  expect(page.getByText('Second').elements()).toHaveLength(0);
  await expect.element(page.getByText('Second')).toBeVisible();
  expect(page.getByText('First').elements()).toHaveLength(0);
});

it('replaces a toast at once, and the old one takes nothing from the new', async () => {
  await render(<Toaster />);
  toast({ title: 'Old' });
  await expect.element(page.getByText('Old')).toBeVisible();
  await wait(400);
  const shownAt = Date.now();
  toast({ title: 'New' });
  await expect.poll(() => page.getByText('Old').elements().length).toBe(0);
  await expect.element(page.getByText('New')).toBeVisible();
  expect(Date.now() - shownAt).toBeGreaterThanOrEqual(95);
  // The old toast's own time runs out here.
  await wait(TOAST_VISIBILITY_DURATION - 300);
  expect(page.getByText('New').elements()).toHaveLength(1);
  await expect.poll(() => page.getByText('New').elements().length, { timeout: 2000 }).toBe(0);
});

it('keeps a toast without time-out until it is replaced', async () => {
  await render(<Toaster />);
  toast({ title: 'Stays', hasNoTimeout: true });
  await expect.element(page.getByText('Stays')).toBeVisible();
  await wait(TOAST_VISIBILITY_DURATION + 900);
  expect(top('Stays')).toBeGreaterThan(0);
});

it.each([
  { name: 'a short slow swipe', y: -12, ms: 400, isGone: false },
  { name: 'a drag down', y: 60, ms: 100, isGone: false },
  { name: 'a flick up', y: -18, ms: 30, isGone: true },
  { name: 'a long slow swipe', y: -40, ms: 500, isGone: true },
])('$name: gone $isGone', async ({ y, ms, isGone }) => {
  await render(<Toaster />);
  toast({ title: 'Swiped', hasNoTimeout: true });
  await expect.element(page.getByText('Swiped')).toBeVisible();
  await wait(400);
  const rest = top('Swiped');
  await testDrag(page.getByText('Swiped').element(), { y, ms });
  await wait(500);
  expect(page.getByText('Swiped').elements()).toHaveLength(isGone ? 0 : 1);
  if (!isGone) expect(Math.abs(top('Swiped') - rest)).toBeLessThan(1);
});
