/*
 * Supplies the strip that tells the user that the shell has ended and offers a button to start
 * again. It keeps no state and leaves the restart to the `restart` function it is given.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Div } from "#ui/elements/elements.ts";
import { EndedShell } from "../contracts.ts";

export const endedShellInjectable = getInjectable({
  id: "ended-shell",
  injectionToken: EndedShell,
  instantiate:
    () =>
    ({ restart }) => (
      <Div
        $flex={{ verticalAlign: "center", horizontalAlign: "center", gap: "m" }}
        $padding="s"
        $border={{ top: { width: "xxs", color: "grey60" } }}
      >
        The shell has ended.
        <Button plain label="Start again" $onClick={restart} />
      </Div>
    ),
});
