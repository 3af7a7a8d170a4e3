export const assetDetailsTexts = {
  network: 'Network',
  options: {
    view_on_block: 'View on block explorer',
    remove_token: 'Hide token',
    deactivate_asset: 'Deactivate token',
  },
  hide: {
    title: 'Hide this token?',
    description: 'It leaves your list and your total. You still own it, and can add it again at any time.',
  },
} as const;
