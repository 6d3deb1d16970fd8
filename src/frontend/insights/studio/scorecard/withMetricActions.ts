import { reportFailure } from '@/frontend/shell/toasts'

/** Loads the actions on demand, with the engine that only scorecards need. */
export const withMetricActions = (act: (actions: typeof import('./metricActions')) => unknown) =>
  import('./metricActions')
    .then(act)
    .catch((error) => reportFailure(error, 'The metric could not be opened.'))
