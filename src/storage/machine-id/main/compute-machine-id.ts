import { createHash, randomUUID } from "node:crypto";
import { make } from "#core/container/injectable.ts";
import { getNativeMachineIdInjectable } from "./native-machine-id.ts";

const hashUsingSha256 = (text: string) => createHash("sha256").update(text).digest("hex");

/** The same for the same machine, as far as the operating system knows it. */
export const computeMachineIdInjectable = make("compute-machine-id", (di) => {
  const getNativeMachineId = di.inject(getNativeMachineIdInjectable);

  return async (): Promise<string> => {
    const nativeId = await getNativeMachineId();

    return nativeId ? hashUsingSha256(nativeId.toLowerCase()) : randomUUID();
  };
});
