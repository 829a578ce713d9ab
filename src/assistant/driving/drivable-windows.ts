import type { DrivableWindowRef } from "#core/ai-tool-driving/contracts.ts";
import { parseSubWindowSearchParams } from "#shell/sub-windows/contracts.ts";

/** The window whose page has this address. Nothing for pages that are no window of the user's work. */
export const toDrivableWindowRef = (address: string): DrivableWindowRef | undefined => {
  const url = URL.parse(address);

  if (url?.protocol !== "https:") {
    return undefined;
  }

  const subWindow = parseSubWindowSearchParams(url.search);

  if (subWindow) {
    return { kind: "sub-window", ...subWindow };
  }

  return ["/", "/index.html"].includes(url.pathname) ? { kind: "application" } : undefined;
};

export const isSameDrivableWindow = (one: DrivableWindowRef, other: DrivableWindowRef): boolean =>
  one.kind === "sub-window" && other.kind === "sub-window"
    ? one.kindId === other.kindId && one.id === other.id
    : one.kind === other.kind;
