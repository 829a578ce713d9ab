import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { DesktopBeginning } from "#desktop/main/begin-desktop.ts";
import type { Desktop } from "#desktop/main/start-desktop.ts";
import type { Start } from "#desktop/main/system/single-instance.ts";

/** The work of the application's entry, before the main process is even loaded. */
export type EarlyStart = {
  readonly beginning: DesktopBeginning;
  /** Takes the starts that found this one running, those since the beginning included. */
  readonly takeLaterStarts: (
    onLaterStart: (start: Start) => void,
    /** While it says so, later starts wait to take this one's place. */
    isEnding: () => boolean,
  ) => void;
  /** The end of the process does it too, once an update has taken its place. */
  readonly letOthersStart: () => void;
};

export const earlyStartInjectionToken = getServiceInjectionToken<EarlyStart>("early-start");

/** The desktop shell, through which the main process reaches its windows. There once it is ready. */
export const desktopInjectionToken = getServiceInjectionToken<Desktop>("desktop");
