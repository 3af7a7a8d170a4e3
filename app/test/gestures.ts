import { page } from 'vitest/browser';

export const press = (testID: string) => page.getByTestId(testID).click();

export const type = (testID: string, text: string) => page.getByTestId(testID).fill(text);

/** By the whole of its words. */
export const button = (name: string) => page.getByRole('button', { name, exact: true });

/** Puts a finger on the middle of something and moves it sideways. Gives the way to lift it. */
export function holdFinger(element: Element): () => void {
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
  for (const step of [10, 20, 30]) tell('pointermove', x + step);
  return () => void tell('pointerup', x + 30);
}

/** The browser's Back. One that is pressed while the browser is still busy can be lost, and people press it again. */
export async function pressBack(): Promise<void> {
  const heard = new Promise<void>((resolve) => addEventListener('popstate', () => resolve(), { once: true }));
  const again = setInterval(() => history.back(), 5_000);
  history.back();
  await heard.finally(() => clearInterval(again));
}
