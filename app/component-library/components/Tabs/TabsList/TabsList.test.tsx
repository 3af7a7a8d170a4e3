import { createRef } from 'react';
import { TextInput } from 'react-native';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { TabsList, type TabsListProps, type TabsListRef, TabView } from '.';
import { swipeStep } from './swipeStep';

function Tabs({ labels, disabled, ...props }: { labels: string[]; disabled?: string } & Partial<TabsListProps>) {
  return (
    <TabsList testID="tabs" {...props}>
      {labels.map((label) => (
        <TabView key={label} tabLabel={label} isDisabled={label === disabled}>
          <TextInput testID={label} />
        </TabView>
      ))}
    </TabsList>
  );
}

const tab = (name: string) => page.getByRole('tab', { name });
const edgesOf = (element: Element) => {
  const { left, right } = element.getBoundingClientRect();
  return [Math.round(left / 2), Math.round(right / 2)];
};

it("mounts a tab's content when it is first shown, keeps it, and reports only changes", async () => {
  const ref = createRef<TabsListRef>();
  const onChangeTab = vi.fn();
  await render(<Tabs ref={ref} labels={['Tokens', 'Art', 'Loans']} disabled="Loans" onChangeTab={onChangeTab} />);
  await page.getByTestId('Tokens').fill('typed');
  expect(page.getByTestId('Art').query()).toBeNull();

  await tab('Art').click();
  await expect.element(page.getByTestId('Art')).toBeVisible();
  await expect.element(page.getByTestId('Tokens')).not.toBeVisible();
  for (const index of [1, 2, 7, 0]) ref.current?.goToTabIndex(index);
  await expect.element(page.getByTestId('Tokens')).toBeVisible();
  await expect.element(page.getByTestId('Tokens')).toHaveValue('typed');
  expect(onChangeTab.mock.calls).toEqual([[{ i: 1 }], [{ i: 0 }]]);
});

it('keeps the selected tab when others are added, and leaves a disabled one', async () => {
  const screen = await render(<Tabs labels={['Tokens', 'Art']} />);
  await tab('Art').click();
  await screen.rerender(<Tabs labels={['Everything', 'Tokens', 'Art']} />);
  await expect.element(tab('Art')).toHaveAttribute('aria-selected', 'true');
  const underline = page.getByTestId('tabs-bar-underline').element();
  const [start, end] = edgesOf(tab('Art').element()) as [number, number];
  await expect.poll(() => Math.abs(edgesOf(underline)[0]! - (start + end) / 2)).toBeLessThan(2);

  await screen.rerender(<Tabs labels={['Everything', 'Tokens', 'Art']} disabled="Art" />);
  await expect.element(tab('Everything')).toHaveAttribute('aria-selected', 'true');
});

it('scrolls to the active label if the labels do not fit', async () => {
  await render(
    <Tabs labels={['Everything', 'Payments', 'Collectibles', 'Positions', 'Last one']} initialActiveIndex={4} />,
  );
  await expect
    .poll(() => tab('Last one').element().getBoundingClientRect().right)
    .toBeLessThanOrEqual(window.innerWidth);
});

it.each([
  { translationX: -10, velocityX: -600, step: 1 },
  { translationX: 60, velocityX: 100, step: -1 },
  { translationX: -40, velocityX: -100, step: 0 },
  { translationX: 0, velocityX: 900, step: 0 },
])('a swipe by $translationX at the speed $velocityX moves by $step tabs', ({ step, ...swipe }) => {
  expect(swipeStep(swipe)).toBe(step);
});
