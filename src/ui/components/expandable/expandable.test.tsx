/*
 * Checks an expandable section in a running application: it starts collapsed without rendering its
 * content, expands by a click, and is still expanded after a restart.
 */
import { expect, it, vi } from "vitest";
import { getApplicationFakeForComponent } from "#testing/application-fakes.ts";
import { Expandable } from "./expandable.tsx";
import { expandableFeature } from "./feature.ts";

it("comes back as the user has left it", async () => {
  const renderContent = vi.fn(() => "Clients");
  const { startApplication, restartApplication, getRendered } = getApplicationFakeForComponent({
    feature: expandableFeature,
    render: () => (
      <Expandable
        storageKey="clients"
        Trigger={({ isExpanded, toggle }) => (
          <button type="button" aria-expanded={isExpanded} onClick={toggle}>
            MCP
          </button>
        )}
      >
        {renderContent}
      </Expandable>
    ),
  });
  await startApplication();
  // Looks the button up anew at each call, so that after the restart it is not sought in an
  // earlier rendering.
  const getTrigger = () => getRendered()?.getByRole("button") as never;
  await expect.element(getTrigger()).toHaveAttribute("aria-expanded", "false");
  // The content is a function, and a collapsed section must not even call it.
  expect(renderContent).not.toHaveBeenCalled();

  await getRendered()?.getByRole("button").click();
  await expect.element(getTrigger()).toHaveAttribute("aria-expanded", "true");

  // Nothing is clicked after this, so "true" can come only from the state that was kept.
  await restartApplication();
  await expect.element(getTrigger()).toHaveAttribute("aria-expanded", "true");
});
