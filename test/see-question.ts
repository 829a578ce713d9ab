import { setTimeout } from "node:timers/promises";

/** What a user needs to see that he is asked. Keys that come sooner were meant for what was there before. */
export const seeQuestion = (): Promise<void> => setTimeout(500);
