/*
 * Renders a picture to PNG by running its GLSL in a browser page. `render` wraps the drawings as
 * SVG, joins the shader parts and sends both to `paintInPage`, which uploads the drawings as
 * textures, draws once and returns base64. The shader's `paint` supplies linear colour, and
 * `finish` turns it into the pixel.
 */
import type { Page } from 'playwright-core'
import { basics } from './parts/basics'

/** Drawings are 1600 by 1000 and shaders 1.6 by 1, both from the top left corner. */
export interface Picture {
  /** SVG content, which the shader reads as textures of these names. */
  drawings?: Record<string, string>
  /** GLSL that defines `vec3 paint(vec2 p)`, in linear light. A colour may be written `#rrggbb`. */
  shader: string
}

/**
 * Values up to 0.8 pass unchanged; above that they bend towards 1 without reaching it. A grey of 1
 * becomes about 0.93 before the gamma step.
 */
const finish = /* glsl */ `
out vec4 pixel;

void main() {
  vec3 c = max(paint(vec2(gl_FragCoord.x * PIXEL, 1. - gl_FragCoord.y * PIXEL)), 0.);
  // As on film, strong light rolls off and spills into white.
  c += .12 * max(max(c.r, max(c.g, c.b)) - 1., 0.);
  c = min(c, .8) + .2 * (1. - exp(-max(c - .8, 0.) / .2));
  float grain = hash(gl_FragCoord.xy).x - .5;
  pixel = vec4(pow(c, vec3(1. / 2.2)) + grain * .012, 1.);
}`

/**
 * Matches the 1 / 2.2 gamma in `finish`, so a written colour survives the round trip. `#ff8000`
 * gives about `vec3(1, 0.2195, 0)`; the array turns into text with commas between its items.
 */
const toLinearColor = (hex: string) =>
  `vec3(${[1, 3, 5].map((at) => ((Number.parseInt(hex.slice(at, at + 2), 16) / 255) ** 2.2).toFixed(5))})`

interface Job {
  width: number
  height: number
  fragmentShader: string
  textures: { name: string; svg: string }[]
}

/** Runs in the browser, and so can use nothing else of this file. */
const paintInPage = async ({ width, height, fragmentShader, textures }: Job) => {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const gl = canvas.getContext('webgl2', { antialias: false, preserveDrawingBuffer: true })
  if (!gl) throw new Error('This browser has no WebGL 2.')

  const program = gl.createProgram()
  const compile = (type: number, source: string) => {
    const shader = gl.createShader(type)
    if (!shader) throw new Error('The browser made no shader.')
    gl.shaderSource(shader, `#version 300 es\n${source}`)
    gl.compileShader(shader)
    if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) throw new Error(`${gl.getShaderInfoLog(shader)}`)
    gl.attachShader(program, shader)
  }
  // Needs no vertex buffer: ids 0, 1 and 2 give (-1, -1), (3, -1) and (-1, 3), one triangle that
  // covers the whole canvas.
  compile(
    gl.VERTEX_SHADER,
    'void main() { gl_Position = vec4(gl_VertexID % 2 * 4 - 1, gl_VertexID / 2 * 4 - 1, 0, 1); }',
  )
  compile(gl.FRAGMENT_SHADER, fragmentShader)
  gl.linkProgram(program)
  // Must come before the loop, as `uniform1i` sets values on the program in use.
  gl.useProgram(program)

  // With premultiplied alpha, the colour of transparent pixels does not bleed into edges when the
  // mipmaps average them.
  gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true)
  for (const [unit, { name, svg }] of textures.entries()) {
    const image = new Image()
    image.src = URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml' }))
    // The upload needs a decoded image, and a broken SVG rejects here.
    await image.decode()
    gl.activeTexture(gl.TEXTURE0 + unit)
    gl.bindTexture(gl.TEXTURE_2D, gl.createTexture())
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, image)
    gl.generateMipmap(gl.TEXTURE_2D)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.MIRRORED_REPEAT)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.MIRRORED_REPEAT)
    gl.uniform1i(gl.getUniformLocation(program, name), unit)
  }

  gl.drawArrays(gl.TRIANGLES, 0, 3)
  const png = canvas.toDataURL()
  if (gl.isContextLost() || gl.getError() !== gl.NO_ERROR) throw new Error('The browser failed to draw.')
  // Drops the `data:` prefix up to the comma, leaving the base64 that `render` decodes.
  return png.slice(png.indexOf(',') + 1)
}

/** The picture as a PNG. */
export const render = async (page: Page, { drawings = {}, shader }: Picture, width: number) => {
  const height = Math.round(width / 1.6)
  const textures = Object.entries(drawings).map(([name, content]) => ({
    name,
    svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 1600 1000"
      color-interpolation-filters="sRGB" stroke-linecap="round" stroke-linejoin="round">${content}</svg>`,
  }))
  // GLSL needs names declared before use, so the uniforms precede the code that reads them and
  // `finish`, which calls `paint`, comes last. The dot after the height makes it a float literal.
  // Colours are replaced in the joined text, so all parts may use `#rrggbb`.
  const fragmentShader = [
    'precision highp float; precision highp int; precision highp sampler2D;',
    `const float PIXEL = 1. / ${height}.;`,
    ...textures.map(({ name }) => `uniform sampler2D ${name};`),
    basics,
    shader,
    finish,
  ]
    .join('\n')
    .replace(/#[\da-f]{6}\b/g, toLinearColor)
  return Buffer.from(await page.evaluate(paintInPage, { width, height, fragmentShader, textures }), 'base64')
}
