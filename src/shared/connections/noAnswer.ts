/** The errors for a server that can't be reached, where no user name or password would help. */
export const NO_ANSWER = {
  refused: /\bECONNREFUSED\b|\(sequence\)/,
  unknownHost: /\b(ENOTFOUND|EAI_AGAIN|NJS-530)\b/,
  silence:
    /\b(ETIMEDOUT|EHOSTUNREACH|ENETUNREACH)\b|\btimeout\b|timed out|^Failed to connect to .+ in \d+ms/i,
}

export const isNoAnswer = (error: string): boolean =>
  Object.values(NO_ANSWER).some((pattern) => pattern.test(error))
