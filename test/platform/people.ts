import { PNG } from "pngjs";

/** Who can sign in to the stand-in platform. */
export type Person = {
  readonly id: string;
  readonly username: string;
  readonly fullname: string;
  readonly firstName: string;
  readonly lastName: string;
  readonly email: string;
};

const createPerson = (username: string, firstName: string, lastName: string): Person => ({
  id: `id-of-${username}`,
  username,
  firstName,
  lastName,
  fullname: `${firstName} ${lastName}`,
  email: `${username}@example.com`,
});

export const createPeople = (): readonly Person[] => [
  createPerson("anna", "Anna", "Berg"),
  createPerson("ben", "Ben", "Okafor"),
  createPerson("carla", "Carla", "Ruiz"),
  // Names are chosen by people, and nothing may take this one for a path.
  createPerson("../x", "Dot", "Slash"),
];

const size = 96;

/** A face in a colour of its own. */
export const drawAvatar = ({ username }: Person): Buffer => {
  const picture = new PNG({ width: size, height: size });
  const hue = [...username].reduce((sum, character) => sum + character.charCodeAt(0) * 37, 0);
  const background = [hue % 120, (hue * 3) % 120, 140 + (hue % 80)];

  for (let y = 0; y < size; y += 1) {
    for (let x = 0; x < size; x += 1) {
      const isHead = Math.hypot(x - size / 2, y - 38) < 18;
      const isBody = Math.hypot(x - size / 2, y - 100) < 38;
      const colour = isHead || isBody ? [240, 225, 210] : background;
      picture.data.set([...colour, 255], (y * size + x) * 4);
    }
  }

  return PNG.sync.write(picture);
};
