/*
 * Renders gallery sections in a real browser and checks their controls, their text and the
 * scrolling of a long list. showSection mounts one section in a box of 412 by 915 points and
 * returns a query function, which the tests call again after each change to read the live DOM.
 * isCut measures text against the same width of 412, so the two numbers must change together.
 */
import { DesignSystemProvider } from '@nembra/design-system';
import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { ComponentGallery, gallerySections } from '.';

const CONTROLS =
  'button, input, [role=button], [role=checkbox], [role=radio], [role=switch], [role=tab], [role=slider]';
const nextFrame = () => new Promise(requestAnimationFrame);

async function showSection(name: string) {
  const { container } = await render(
    <div style={{ display: 'flex', width: 412, height: 915 }}>
      <DesignSystemProvider themeSetting="light">
        <ComponentGallery initialSection={name} />
      </DesignSystemProvider>
    </div>,
  );
  // Waits until the section has drawn a control, so that the checks do not pass on an empty page.
  await expect.poll(() => container.querySelector(CONTROLS)).not.toBeNull();
  return (selector: string) => [...container.querySelectorAll<HTMLElement>(selector)];
}

it.each(gallerySections)(
  '$name: controls have names and a visible focus; doubled text is not cut',
  async ({ name }) => {
    // The usual root size in a browser is 16px, so 32px doubles what is sized in rem. It is set
    // before the render, so the first layout already uses it.
    document.documentElement.style.fontSize = '32px';
    const all = await showSection(name);

    const hasName = (control: HTMLElement) =>
      control.ariaLabel || control.textContent || control.getAttribute('placeholder');
    expect(all(CONTROLS).filter((control) => !hasName(control))).toEqual([]);
    // ariaChecked is null only without the attribute, so an unchecked control with "false" passes.
    const isStatelessChoice = (control: HTMLElement) => control.ariaChecked === null;
    expect(all('[role=checkbox], [role=radio], [role=switch]').filter(isStatelessChoice)).toEqual([]);

    // After a key press, the browser shows every focus as a keyboard focus. A text field shows it by its border and
    // caret.
    await userEvent.keyboard('{Tab}');
    // A control that does not take the focus, such as a disabled one, is not reported, because
    // activeElement is then another element.
    const hidesFocus = (control: HTMLElement) => {
      control.focus({ preventScroll: true });
      return document.activeElement === control && getComputedStyle(control).outlineStyle === 'none';
    };
    expect(all(`:is(${CONTROLS}):not(input)`).filter(hidesFocus)).toEqual([]);

    await expect
      .poll(() =>
        all('[dir=auto]')
          .filter(isCut)
          .map((text) => text.textContent),
      )
      .toEqual([]);
  },
);

it('leaves no row of a thousand blank during fast scrolling', async () => {
  const all = await showSection('Long list');
  await expect.element(page.getByText('Token 9', { exact: true })).toBeVisible();
  // A thousand rows of 72 points are about 72,000 high, which sets the list apart from smaller
  // scrolling boxes.
  const list = all('div').find((box) => box.scrollHeight > 50_000 && getComputedStyle(box).overflowY === 'auto')!;
  const { top, height } = list.getBoundingClientRect();
  // The middle of each row that fits at the start: a height of 800 gives 11 places, at 36, 108,
  // 180 and so on below the top.
  const places = Array.from({ length: Math.floor(height / 72) }, (_, row) => top + 36 + row * 72);
  const hasBlank = () => places.some((y) => !document.elementFromPoint(200, y)?.closest('button'));

  const blankAt: number[] = [];
  // 6,000 points a second, a fast flick.
  for (let frame = 0; frame < 100; frame++) {
    list.scrollTop += 100;
    await nextFrame();
    // Keeps the offset, so a failure shows where the list was blank.
    if (hasBlank()) blankAt.push(list.scrollTop);
  }
  expect(blankAt).toEqual([]);
  // Without this limit, a list that mounts all its rows would pass too.
  expect(all('button').length).toBeLessThan(60);
});

/** Whether the text ends in an ellipsis, or extends beyond a clipping box that cannot be scrolled. */
function isCut(text: HTMLElement): boolean {
  if (!text.textContent || text.closest('[aria-hidden=true]')) return false;
  const own = getComputedStyle(text);
  // Allows 1 point in width and 4 in height for rounding and line height: in a box 100 wide, text
  // of 101 passes and text of 102 is cut.
  if (
    own.overflowX !== 'visible' &&
    (text.scrollWidth > text.clientWidth + 1 || text.scrollHeight > text.clientHeight + 4)
  ) {
    return true;
  }
  const { left, right } = text.getBoundingClientRect();
  // Tab labels may lie beyond the edges, so they are exempt from this check.
  return !text.closest('[role=tablist]') && (left < 0 || right > 412);
}
