import { createRef } from 'react';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Button } from '../Button/Button';
import { Text } from '../Text/Text';
import { testDrag } from '../testDrag';
import { BottomSheet, type BottomSheetProps, type BottomSheetRef } from './BottomSheet';

async function renderSheet(props: BottomSheetProps = {}) {
  const ref = createRef<BottomSheetRef>();
  const events: string[] = [];
  const onOpen = vi.fn();
  await render(
    <div style={{ position: 'relative', display: 'flex', height: 800 }}>
      <BottomSheet
        ref={ref}
        testID="sheet"
        onOpen={onOpen}
        goBack={() => events.push('back')}
        onClose={(hasCallback) => events.push(`closed ${hasCallback}`)}
        {...props}
      >
        {props.children ?? <Text style={{ height: 300 }}>Content</Text>}
      </BottomSheet>
    </div>,
  );
  await expect.poll(() => onOpen.mock.calls.length).toBeGreaterThan(0);
  const top = () => page.getByTestId('sheet').element().getBoundingClientRect().top;
  return { ref, events, top };
}

it('opens by itself, closes once however often it is asked, and then runs the callback', async () => {
  const { ref, events, top } = await renderSheet();
  expect(top()).toBeLessThan(500);
  ref.current?.onCloseBottomSheet(() => events.push('callback'));
  ref.current?.onCloseBottomSheet();
  expect(events).toEqual([]);
  await expect.poll(() => events).toEqual(['back', 'closed true', 'callback']);
  expect(top()).toBeGreaterThanOrEqual(800);
});

it('scrolls to the last button when it is taller than the screen', async () => {
  const children = (
    <>
      <Text style={{ height: 2000 }}>Content</Text>
      <Button>Agree</Button>
    </>
  );
  await renderSheet({ isScrollable: true, children });
  const sheet = page.getByTestId('sheet').element();
  const scrolling = [...sheet.querySelectorAll('*')].find((part) => getComputedStyle(part).overflowY === 'auto');
  scrolling!.scrollTop = 2000;
  const bottomOf = (part: Element) => part.getBoundingClientRect().bottom;
  expect(bottomOf(page.getByRole('button', { name: 'Agree' }).element())).toBeLessThan(bottomOf(sheet));
});

it('opens again through its ref', async () => {
  const { ref, events, top } = await renderSheet();
  ref.current?.onCloseBottomSheet();
  await expect.poll(() => events).toEqual(['back', 'closed false']);
  const onOpened = vi.fn();
  ref.current?.onOpenBottomSheet(onOpened);
  await expect.poll(() => onOpened.mock.calls.length).toBe(1);
  expect(top()).toBeLessThan(500);
});

it.each([
  { name: 'settles back after a short drag', y: 60, ms: 600, isClosed: false },
  { name: 'closes when it is drawn far down', y: 260, ms: 1500, isClosed: true },
  { name: 'closes when it is flicked down', y: 40, ms: 50, isClosed: true },
])('$name', async ({ y, ms, isClosed }) => {
  const { events, top } = await renderSheet();
  const open = top();
  await testDrag(page.getByText('Content').element(), { y, ms });
  if (isClosed) await expect.poll(() => events).toEqual(['back', 'closed false']);
  else await expect.poll(top).toBe(open);
});

it('closes with Escape, unless only its own buttons may close it', async () => {
  const blocking = await renderSheet({ isInteractable: false });
  await userEvent.keyboard('{Escape}');
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(blocking.events).toEqual([]);
  blocking.ref.current?.onCloseBottomSheet();
  await expect.poll(() => blocking.events).toHaveLength(2);

  const free = await renderSheet({ testID: 'free' });
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => free.events).toEqual(['back', 'closed false']);
});

it('keeps the keyboard inside while it is open, and outside once it has closed', async () => {
  await render(
    <div style={{ position: 'relative', display: 'flex', height: 800 }}>
      <Button>Below</Button>
      <BottomSheet testID="sheet">
        <Button>First</Button>
        <Button>Last</Button>
        <Button isDisabled>Off</Button>
      </BottomSheet>
      <Button>After</Button>
    </div>,
  );
  const focusAfter = async (keys: string) => {
    await userEvent.keyboard(keys);
    return document.activeElement?.textContent;
  };
  await expect.element(page.getByText('Last')).toBeInViewport();
  expect(await focusAfter('{Tab}{Tab}{Tab}')).toBe('First');
  expect(await focusAfter('{Shift>}{Tab}{/Shift}')).toBe('Last');

  await userEvent.keyboard('{Escape}');
  await expect.poll(() => page.getByRole('dialog').elements()).toEqual([]);
  (page.getByRole('button', { name: 'Below' }).element() as HTMLElement).focus();
  expect(await focusAfter('{Tab}')).toBe('After');
});
