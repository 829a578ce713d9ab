import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { openApplication } from "../open-application.ts";
import { startRegistry } from "../registry/start-registry.ts";
import { views } from "./views.ts";

const themes = ["dark", "light"] as const;

type Size = { readonly width: number; readonly height: number };

type Visit = (view: {
  readonly page: Page;
  readonly name: string;
  readonly theme: (typeof themes)[number];
  readonly size: Size;
}) => Promise<unknown>;

/** Opens every view in both themes, in windows of the given sizes. */
export const visitViews = async (sizes: readonly Size[], visit: Visit): Promise<void> => {
  const cluster = await startStandIn({ population: {} });
  const registry = await startRegistry();

  const visitInWindow = async (theme: (typeof themes)[number], size: Size) => {
    const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
    // The theme is set through stored preferences, so they have to be on disk before the
    // application opens.
    await mkdir(join(home, "user-data"));
    await writeFile(
      join(home, "user-data", "ostrel-user-store.json"),
      JSON.stringify({
        preferences: {
          colorTheme: { matchSystemTheme: false, ostrelThemeId: `ostrel-${theme}` },
        },
      }),
    );
    const application = await openApplication({
      home,
      kubeconfig: cluster.kubeconfig,
      environment: registry.environment,
    });
    const { page } = application;
    page.setDefaultTimeout(10_000);
    await page.setViewportSize(size);

    for (const [name, show] of Object.entries(views)) {
      try {
        await show(page);
        // In a window of 800 by 600 the pointer goes to (400, 599), the last row inside it, so
        // that nothing stays hovered from the clicks before.
        await page.mouse.move(size.width / 2, size.height - 1);
        // What moves in comes to rest.
        await page.waitForTimeout(600);
        await visit({ page, name, theme, size });
      } catch (error) {
        console.error(`"${name}" was not seen: ${error}`);
        process.exitCode = 1;
      }

      // Outside the try, so that what a failed view has left open is dismissed as well.
      await page.keyboard.press("Escape");
    }

    await application.close();
    await rm(home, { recursive: true, force: true, maxRetries: 5 });
  };

  // Two sizes make four windows at once. The shared servers may stop only when all of them have
  // closed.
  await Promise.all(themes.flatMap((theme) => sizes.map((size) => visitInWindow(theme, size))));
  await Promise.all([cluster.stop(), registry.stop()]);
};
