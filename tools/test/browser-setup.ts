import { inject } from 'vitest';

// Reanimated and the phone runtime read this name before any module has run.
Object.assign(globalThis, { global: globalThis });

// The build settings are read when they are first imported, which is after this.
process.env.EXPO_PUBLIC_LOCAL_WORLD = inject('worldUrl');

// As on the app's own page, what is drawn fills the window.
const style = document.createElement('style');
style.textContent = 'html, body, body > div { height: 100%; margin: 0 } body > div { display: flex }';
document.head.append(style);
