import type { Display } from "../../contracts.ts";
import { withoutFrame } from "../../displays.ts";
import type { DevTools } from "../browser/devtools.ts";

/**
 * The browser's id of a display has 64 bits, of which a number holds 53: the last ones, since only they
 * tell two displays of one model apart.
 */
export const toDisplayId = (id: string): number => Number(BigInt.asUintN(53, BigInt(id)));

/** The displays that are connected now. */
export const readDisplays = async (devTools: DevTools): Promise<readonly Display[]> => {
  const { screenInfos } = await devTools.send("Emulation.getScreenInfos");

  return screenInfos.map((screen) => ({
    id: toDisplayId(screen.id),
    workArea: withoutFrame({
      x: screen.availLeft,
      y: screen.availTop,
      width: screen.availWidth,
      height: screen.availHeight,
    }),
    isPrimary: screen.isPrimary,
  }));
};
