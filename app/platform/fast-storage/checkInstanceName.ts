/** On the phone the name is that of a file. */
export function checkInstanceName(name: string): void {
  if (!/^\w[\w-]*$/.test(name)) throw new Error(`Not a name for a fast storage: ${JSON.stringify(name)}`);
}
