export default { lock_ok: 'Yes' } as const;
