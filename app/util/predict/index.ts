export { estimateLineCount, formatGameStartTime, getCashoutInfoText } from './formatPredict';
export { getSportLiveStatusText, getSportPeriodLabel, isBreakingPeriod, isGameEnded } from './sportLiveStatus';
