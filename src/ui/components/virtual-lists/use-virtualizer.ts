import { useVirtualizer } from "@tanstack/react-virtual";
import { getInjectable2 } from "#core/container/injectable.ts";
import { useVirtualizerInjectionToken } from "./contracts.ts";

export const useVirtualizerInjectable = getInjectable2({
  id: "use-virtualizer",
  injectionToken: useVirtualizerInjectionToken,
  instantiate: () => () => useVirtualizer,
});
