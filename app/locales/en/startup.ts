export default {
  failed_title: "The wallet couldn't be opened",
  failed_description:
    "Your phone didn't answer in time. Your money is safe and nothing has been changed. Try again, or restart your phone.",
  retry: 'Try again',
} as const;
