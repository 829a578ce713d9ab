import { autorun } from "mobx";
import { it } from "vitest";
import { startWithAws } from "../aws.fixture.ts";
import { clustersOfAwsProfileInjectable } from "./main/profile-clusters.ts";

const keys = (name: string) =>
  `[${name}]\naws_access_key_id = AKIA${name.toUpperCase()}\naws_secret_access_key = some-secret\n`;

it("lists", async () => {
  const { main, world, requests } = await startWithAws({ credentials: keys("work") });
  const clusters = main.inject(clustersOfAwsProfileInjectable, "work");
  const seen: unknown[] = [];
  const stop = autorun(() => {
    seen.push(clusters.get().map((c) => c.metadata.name));
  });
  await new Promise((r) => setTimeout(r, 3000));
  console.log(JSON.stringify(seen, undefined, 1), requests);
  stop();
});
