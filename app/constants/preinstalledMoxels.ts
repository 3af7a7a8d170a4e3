/** The Moxels that ship with the app. None does yet. */
export const preinstalledMoxels: readonly { moxelId: string }[] = [];
