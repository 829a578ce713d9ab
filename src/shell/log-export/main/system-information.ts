import { pick } from "es-toolkit";

/** The facts about the computer that support needs. */
export const getSystemInformation = async (applicationVersion: string): Promise<object> => {
  // Few need it, and it takes time to load.
  const { cpu, osInfo, system } = await import("systeminformation");
  const [processor, machine, operatingSystem] = await Promise.all([cpu(), system(), osInfo()]);

  return {
    version: applicationVersion,
    cpu: processor,
    system: pick(machine, ["model", "manufacturer", "virtual"]),
    osInfo: pick(operatingSystem, ["platform", "distro", "release", "codename", "kernel", "arch"]),
  };
};
