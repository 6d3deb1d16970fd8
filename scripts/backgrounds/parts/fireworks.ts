/*
 * Draws one burst of fireworks as SVG markup. The sparks are tapered ribbons along a flight path,
 * with specks around them and a pale dot at the end, while the rocket's trail is a row of dots and
 * the flash a blurred stack of discs. All variation comes from the `random` passed in, so the
 * order of its calls is part of the picture.
 */
import { blur, curve, dot, fill, mix, type Point, polar, type Random, repeat, ribbon } from './drawing'

export interface Burst {
  centre: Point
  radius: number
  color: string
  /** How far the sparks have sunk, as a share of the radius. */
  droop: number
}

/** Sparks fly out over a sphere, slow down and sink; the trail of the rocket leads down to `ground`. */
export const firework = (random: Random, { centre, radius, color, droop }: Burst, ground: number) => {
  // `t` serves as depth in the sphere: at 0.6 the reach is 0.8 of the radius, and at 1 the spark
  // stays at the centre.
  const sparks = repeat(30 + radius * 1.05, (t, index) => {
    const heading = index * 2.4 + random(-0.15, 0.15)
    const reach = radius * Math.sqrt(1 - t * t) * random(0.7, 1.08)
    const flight = (time: number) => {
      const [x, y] = polar(heading, reach * (1 - (1 - time) ** 1.7), centre)
      return [x, y + radius * droop * time ** 2.6] as const
    }
    const start = random(0.03, 0.35)
    const strength = random(0.35, 1)
    return (
      fill(
        ribbon(
          curve(14, (u) => flight(start + (1 - start) * u)),
          (u) => 0.15 + 1.5 * u * u,
        ),
        color,
        strength,
      ) +
      repeat(7, () =>
        dot(polar(random(0, 7), random(0, 3.5), flight(random(0.45, 1))), random(0.3, 0.8), color, strength),
      ) +
      dot(flight(1), random(0.7, 1.5), mix(color, '#ffffff', 0.65), strength)
    )
  })
  const [x, y] = centre
  const drift = random(-40, 40)
  const trail = repeat(220, (t) =>
    dot(
      [x + drift * t * t + random(-1, 1), y + (ground - y) * t],
      random(0.3, 0.9),
      '#ffc88a',
      random(0, 0.7) * t,
    ),
  )
  const flash = repeat(24, (t) =>
    dot(centre, radius * 0.75 * t ** 2, mix('#ffffff', color, t * 2), 0.045 * (1.15 - t)),
  )
  // Later markup lies on top, so the sparks cover the flash and the trail.
  return trail + blur(radius * 0.04, flash) + sparks
}
