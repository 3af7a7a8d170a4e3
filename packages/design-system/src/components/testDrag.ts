/** Drags a finger over an element in a test by `x` and `y` points, in steps of 16 ms at an even speed. */
export async function testDrag(
  element: Element,
  { x = 0, y = 0, ms }: { x?: number; y?: number; ms: number },
): Promise<void> {
  const { left, top, width, height } = element.getBoundingClientRect();
  const [startX, startY] = [left + width / 2, top + height / 2];
  const startedAt = performance.now();
  const send = (type: string, part: number) => {
    const event = new PointerEvent(type, {
      bubbles: true,
      cancelable: true,
      pointerId: 1,
      pointerType: 'touch',
      isPrimary: true,
      button: type === 'pointermove' ? -1 : 0,
      buttons: type === 'pointerup' ? 0 : 1,
      clientX: startX + x * part,
      clientY: startY + y * part,
    });
    // With real timestamps, a flick on a busy machine would be too slow.
    Object.defineProperty(event, 'timeStamp', { value: startedAt + ms * part });
    element.dispatchEvent(event);
  };
  const steps = Math.max(3, Math.round(ms / 16));
  send('pointerdown', 0);
  for (let step = 1; step <= steps; step++) {
    await new Promise((resolve) => setTimeout(resolve, ms / steps));
    send('pointermove', step / steps);
  }
  send('pointerup', 1);
}
