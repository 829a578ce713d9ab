/*
 * Tries the radio buttons and the switch in a real browser, with the features that bring their
 * styles. The first test goes by keyboard alone, the second by mouse and by a change from outside.
 */
import { observable, runInAction } from "mobx";
import { useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { radioFeature, switchFeature } from "./feature.ts";
import { Radio, RadioGroup } from "./radio.tsx";
import { Switch } from "./switch.tsx";

it("lets the user choose by keyboard what he can choose", async () => {
  // Notes the keys that reach the element around the group, as a dialog would hear them.
  const submitted = vi.fn();
  const Sorting = () => {
    const [sorting, setSorting] = useState("name");

    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: stands for a dialog that takes Enter
      <div onKeyDown={({ key }) => submitted(key)}>
        <RadioGroup value={sorting} onChange={setSorting}>
          <Radio value="name" label="By name" />
          <Radio value="size" label="By size" disabled />
          <Radio value="age" label="By age" />
        </RadioGroup>
      </div>
    );
  };
  await renderElements(<Sorting />, radioFeature);

  // One Tab is enough: "By name" is checked and "By size" disabled, so neither is a tab stop, and
  // the focus lands on "By age". Enter then picks it.
  await userEvent.keyboard("{Tab}{Enter}");
  await expect.element(page.getByRole("radio", { name: "By age" })).toBeChecked();
  expect(submitted).not.toHaveBeenCalledWith("Enter");
});

it("shows what it switches, also when that changes by itself", async () => {
  const changed = vi.fn();
  const isOn = observable.box(false);
  await renderElements(
    <>
      <Switch checked={isOn} onChange={changed}>
        Telemetry
      </Switch>
      <Switch checked={false} onChange={changed} $disabled>
        Beta
      </Switch>
    </>,
    switchFeature,
  );

  await userEvent.click(page.getByText("Telemetry"));
  // Forced, because an ordinary click would wait for the disabled switch to become enabled.
  await userEvent.click(page.getByText("Beta"), { force: true });
  // One call for two clicks: the disabled switch stays silent, and the other reports the value it
  // would change to.
  expect(changed).toHaveBeenCalledExactlyOnceWith(true);

  // The click left the box at false, as `changed` only records. The switch turns on here because
  // it observes the box.
  runInAction(() => isOn.set(true));
  await expect.element(page.getByRole("switch", { name: "Telemetry" })).toBeChecked();
});
