import { page } from 'vitest/browser';

export const press = (testID: string) => page.getByTestId(testID).click();

export const type = (testID: string, text: string) => page.getByTestId(testID).fill(text);

/** Finds a button by its exact name. */
export const button = (name: string) => page.getByRole('button', { name, exact: true });

/**
 * Touches the middle of an element and moves the finger to the right, or to the left if the distance is negative.
 * Returns a function that lifts the finger.
 */
export function holdFinger(element: Element, distance = 30): () => void {
  const { left, top, width, height } = element.getBoundingClientRect();
  const [x, y] = [left + width / 2, top + height / 2];
  const target = document.elementFromPoint(x, y) ?? element;
  const touch = {
    bubbles: true,
    clientY: y,
    pointerId: 1,
    pointerType: 'touch',
    isPrimary: true,
    button: 0,
    buttons: 1,
  };
  const tell = (type: string, clientX: number) =>
    target.dispatchEvent(new PointerEvent(type, { ...touch, clientX, ...(type === 'pointerup' && { buttons: 0 }) }));
  tell('pointerdown', x);
  for (const part of [1 / 3, 2 / 3, 1]) tell('pointermove', x + distance * part);
  return () => void tell('pointerup', x + distance);
}

/** Presses the browser's Back button. A press can be lost while the browser is busy, so it is repeated. */
export async function pressBack(): Promise<void> {
  const heard = new Promise<void>((resolve) => addEventListener('popstate', () => resolve(), { once: true }));
  const again = setInterval(() => history.back(), 5_000);
  history.back();
  await heard.finally(() => clearInterval(again));
}
