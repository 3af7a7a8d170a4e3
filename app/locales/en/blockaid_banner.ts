export const blockaidBannerTexts = {
  report_issue: 'Report a mistake',
  title: {
    suspicious: 'This request looks suspicious',
    address: 'This address has been reported',
    site: 'This site has been reported',
    failed: "This couldn't be checked for theft",
    in_progress: 'Checking for known theft',
  },
  description: {
    other: 'It resembles requests that thieves have used. Go on only if you trust who asks.',
    failed: "The security check isn't answering. Look twice at the details before you confirm.",
    in_progress: 'This takes a few seconds.',
    site: 'The site is known for stealing from its visitors.',
    signature: 'With this signature, thieves could act in your name.',
    approval: 'This lets thieves take your tokens whenever they like.',
    approval_with_amount: 'This lets thieves take {{amount}} whenever they like.',
    collection: 'This lets thieves take every item you have of this collection.',
    marketplace: 'This lets thieves take what you have listed on {{marketplace}}.',
    order: 'This order gives your assets away for nothing.',
    transfer: 'This address belongs to thieves. What you send there is gone, and nobody can bring it back.',
    transfer_with_amount:
      'This address belongs to thieves. The {{amount}} would be gone, and nobody can bring it back.',
  },
  request_type: {
    request: 'request',
    approval: 'permission',
    signature: 'signature',
    transfer: 'payment',
  },
} as const;
