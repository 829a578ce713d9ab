/** Waits until the promise has settled either way, or the time is up. Answers whether it has settled. */
export const waitAtMost = async (
  milliseconds: number,
  promise: Promise<unknown> | undefined,
): Promise<boolean> => {
  const timeUp = Promise.withResolvers<false>();
  const timer = setTimeout(() => timeUp.resolve(false), milliseconds);
  const settled = Promise.allSettled([promise]).then(() => true);
  const hasSettled = await Promise.race([settled, timeUp.promise]);
  clearTimeout(timer);

  return hasSettled;
};
