export type AlertContent = { title: string; message?: string };
