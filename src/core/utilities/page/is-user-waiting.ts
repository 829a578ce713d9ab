/**
 * Tells later whether the user has waited ever since, so that a dialog that comes late takes the keyboard from
 * nothing else:
 *
 *     const isWaiting = watchWhetherUserWaits();
 *     const config = await getConfig();
 *     if (isWaiting()) …
 */
export const watchWhetherUserWaits = (): (() => boolean) => {
  const acting = new AbortController();

  for (const type of ["keydown", "pointerdown"] as const) {
    window.addEventListener(type, () => acting.abort(), { capture: true, signal: acting.signal });
  }

  return () => {
    const isWaiting = !acting.signal.aborted;
    acting.abort();

    return isWaiting;
  };
};
