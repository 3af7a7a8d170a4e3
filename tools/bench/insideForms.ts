/**
 * Runs in the page. Types figures repeatedly, and returns the average milliseconds from a press to the frame that
 * shows it. Other work of the page delays both.
 */
export async function typeFigures(field: SVGElement | HTMLElement): Promise<number> {
  const PRESSES = 60;
  const MOST_PAUSE_MS = 90;
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
  const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
  let total = 0;
  field.focus();
  for (let press = 0; press < PRESSES; press++) {
    // The pauses vary, so that they never fall in step with the updates.
    const pause = 30 + ((press * 37) % MOST_PAUSE_MS);
    const due = performance.now() + pause;
    await wait(pause);
    write?.call(field, `0.${(press % 9) + 1}`);
    field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    await new Promise((resolve) => requestAnimationFrame(resolve));
    await wait(0);
    total += performance.now() - due;
  }
  return total / PRESSES;
}
