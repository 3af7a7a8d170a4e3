import { commands } from 'vitest/browser';

/**
 * The local world of this page's screen tests. They run one after the other, so a test may switch scenarios without
 * harm to those in other pages; it switches them back when it ends. Tests on Node start a world of their own.
 */
export const worldUrl = await commands.startWorld();
