/** Resolves once the promise has settled either way, or when the time is up. */
export const waitAtMost = async (
  milliseconds: number,
  promise: Promise<unknown> | undefined,
): Promise<void> => {
  const timeUp = Promise.withResolvers<void>();
  const timer = setTimeout(timeUp.resolve, milliseconds);

  await Promise.race([Promise.allSettled([promise]), timeUp.promise]);
  clearTimeout(timer);
};
