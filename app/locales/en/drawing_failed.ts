export const drawingFailedTexts = {
  screen: "This screen couldn't be shown",
  description: 'Your money and your keys are safe. Try again, or close Vornel and open it anew.',
  section: "This part couldn't be shown. Your money is safe.",
  retry: 'Try again',
} as const;
