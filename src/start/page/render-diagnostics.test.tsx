/*
 * Draws two components with the logging turned on and checks which names a click logs. The order
 * matters twice: the hook is imported before React, and the variable is set before `run`, which
 * reads it once.
 */
import "./react-hook.ts";

import { memo, useState } from "react";
import { expect, it } from "vitest";
import { render } from "vitest-browser-react";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariableAccessInjectionToken } from "#core/platform/contracts.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { renderDiagnosticsInjectable } from "./render-diagnostics.ts";

it("tells which components are drawn", async () => {
  const told: string[] = [];
  const di = createContainer("window");
  registerFeature(di, loggerFeature, environmentVariablesFeature);
  di.register(renderDiagnosticsInjectable);
  di.override(logInfoInjectionToken, () => (message) => told.push(message));
  di.inject(environmentVariableAccessInjectionToken).update({
    ATTACH_REACT_RENDER_PERF_LOGGING: "yes",
  });
  di.inject(beforeApplicationIsLoadingInjectionToken).run();

  // `memo` skips a drawing when the props are the same, and the named function gives the name that
  // is logged.
  const Pod = memo(function Pod({ name }: { readonly name: string }) {
    return name;
  });
  const Pods = () => {
    const [count, setCount] = useState(0);

    return (
      <button type="button" onClick={() => setCount(count + 1)}>
        <Pod name="steady" />
        <Pod name={`${count}`} />
      </button>
    );
  };
  const screen = await render(<Pods />);
  // The first drawing is logged too, and would stand before what the click causes.
  told.length = 0;
  await screen.getByRole("button").click();
  await expect.element(screen.getByRole("button")).toHaveTextContent("steady1");

  // `count` goes from 0 to 1: `Pods` is drawn for its state and the second `Pod` for its new name,
  // while the one named `steady` is skipped. The button is no component and has no name to log.
  expect(told).toEqual(["[RENDERING]: Pods, Pod"]);
});
