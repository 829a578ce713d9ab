import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import {
  environmentVariableInjectionToken2,
  isWindowsInjectionToken,
} from "#core/platform/contracts.ts";
import { shellInjectable } from "#settings/user-preferences/contracts.ts";
import { userShellInjectionToken } from "./contracts.ts";

export const userShellInjectable = provide(userShellInjectionToken, (di) => {
  const chosen = di.inject(shellInjectable);
  const own = di.inject(environmentVariableInjectionToken2, "SHELL");
  const usual = di.inject(isWindowsInjectionToken) ? "powershell.exe" : "/bin/sh";

  return computed(() => chosen.get().trim() || own.get() || usual);
});
