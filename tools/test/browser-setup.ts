// Reanimated and the phone runtime read this name before any module has run.
Object.assign(globalThis, { global: globalThis });
