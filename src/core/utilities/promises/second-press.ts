import { delay } from "es-toolkit";

/** In milliseconds, between two presses of a hurried user. */
export const longestHurry = 600;

/**
 * Resolves once a second press would not have been meant for the first. To be waited for before the user is told that
 * pressing again replaces what others have done: he would else have agreed before he could read it.
 */
export const untilSecondPressIsPast = (): Promise<void> => delay(longestHurry);
