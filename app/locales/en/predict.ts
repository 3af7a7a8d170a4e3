export const predictTexts = {
  cashout_info: '{{amount}} on {{outcome}} at {{initialPrice}}',
  cashout_info_multiple: '{{amount}} on {{outcomeGroupTitle}}, {{outcome}}, at {{initialPrice}}',
  sports: {
    halftime: 'Halftime',
    final: 'Final',
  },
} as const;
