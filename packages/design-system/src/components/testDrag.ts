/** Moves a finger over an element in a test: by `y` points, in steps of 16 ms, at an even speed. */
export async function testDrag(element: Element, { y, ms }: { y: number; ms: number }): Promise<void> {
  const { left, top, width, height } = element.getBoundingClientRect();
  const [x, startY] = [left + width / 2, top + height / 2];
  const send = (type: string, clientY: number) =>
    element.dispatchEvent(
      new PointerEvent(type, {
        bubbles: true,
        cancelable: true,
        pointerId: 1,
        pointerType: 'touch',
        isPrimary: true,
        button: type === 'pointermove' ? -1 : 0,
        buttons: type === 'pointerup' ? 0 : 1,
        clientX: x,
        clientY,
      }),
    );
  const steps = Math.max(3, Math.round(ms / 16));
  send('pointerdown', startY);
  for (let step = 1; step <= steps; step++) {
    await new Promise((resolve) => setTimeout(resolve, ms / steps));
    send('pointermove', startY + (y * step) / steps);
  }
  send('pointerup', startY + y);
}
