import { describe, it } from "vitest";

// For tests that need what not every computer has

/** `itIf(process.platform === "darwin")("opens at login", …)` */
export const itIf = (condition: boolean) => it.runIf(condition);

export const describeIf = (condition: boolean) => describe.runIf(condition);
