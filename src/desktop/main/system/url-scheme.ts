import { join } from "node:path";
import { dataFolder } from "./base-folders.ts";
import { type DesktopApplication, writeDesktopEntry } from "./desktop-entry.ts";
import { runProgram } from "./run-program.ts";

/**
 * Makes the application the one that opens addresses such as `ostrel://…`, handed over as its last
 * argument. Answers whether it now is.
 */
export const handleUrlScheme = async (
  scheme: string,
  application: DesktopApplication,
  environment = process.env,
): Promise<boolean> => {
  if (process.platform !== "linux") {
    return false;
  }

  const folder = join(dataFolder(environment), "applications");
  const choice = ["default", `${application.id}.desktop`, `x-scheme-handler/${scheme}`];
  await writeDesktopEntry(folder, application, scheme);
  await runProgram("update-desktop-database", [folder], { environment });

  return (await runProgram("xdg-mime", choice, { environment })) !== undefined;
};
