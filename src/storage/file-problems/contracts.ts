import type { ObservableMap } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getComputedChannel } from "#core/messaging/contracts.ts";

/**
 * The problems that the user is told of, with files that the application could not read or write, by their
 * paths. Main's.
 */
export const fileProblemsInjectionToken =
  getServiceInjectionToken<ObservableMap<string, string>>("file-problems");

export const fileProblemsChannel =
  getComputedChannel<readonly (readonly [path: string, problem: string])[]>("file-problems");
