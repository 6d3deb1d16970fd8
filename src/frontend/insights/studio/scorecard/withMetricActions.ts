import { reportFailure } from '@/frontend/shell/toasts'

/** With the engine behind them, which only scorecards need. */
export const withMetricActions = (act: (actions: typeof import('./metricActions')) => unknown) =>
  import('./metricActions')
    .then(act)
    .catch((error) => reportFailure(error, 'The metric could not be opened.'))
