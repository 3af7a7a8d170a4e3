import { page } from 'vitest/browser';

export const press = (testID: string) => page.getByTestId(testID).click();

export const type = (testID: string, text: string) => page.getByTestId(testID).fill(text);

/** By the whole of its words. */
export const button = (name: string) => page.getByRole('button', { name, exact: true });

/** The browser's Back. One that is pressed while the browser is still busy can be lost, and people press it again. */
export async function pressBack(): Promise<void> {
  const heard = new Promise<void>((resolve) => addEventListener('popstate', () => resolve(), { once: true }));
  const again = setInterval(() => history.back(), 5_000);
  history.back();
  await heard.finally(() => clearInterval(again));
}
