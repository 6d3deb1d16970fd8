// Without these types the checker would read every coordinate of the files, and know less.
declare module 'world-atlas/countries-110m.json' {
  const atlas: import('@/shared/insights/outlines/outline').Atlas<'countries'>
  export default atlas
}

declare module 'us-atlas/states-10m.json' {
  const atlas: import('@/shared/insights/outlines/outline').Atlas<'states'>
  export default atlas
}
