/**
 * Patterns that tell by a column's name alone, in upper or lower case, which kind of place it may
 * hold. Each kind has one pattern for whole names and one for longer names that end in the word.
 * None has the global flag, so they keep no position between calls and can be shared.
 */
export const LAT_NAME_RE = /^(?:lat|latitude|geo_?lat|y_?coord|lat_?deg)$/i
export const LAT_SUFFIX_RE = /_lat(?:itude)?$/i
export const LON_NAME_RE = /^(?:lon|lng|long|longitude|geo_?lon|geo_?lng|x_?coord|lon_?deg)$/i
/**
 * "long" counts only as a whole name, so "too_long" is no longitude.
 */
export const LON_SUFFIX_RE = /_(?:lon|lng|longitude)$/i
export const POSTAL_NAME_RE = /^(?:zip|zip_?code|postal|postal_?code|post_?code|zcta)$/i
export const POSTAL_SUFFIX_RE = /_(?:zip|postal|post)_?code$/i
export const COUNTRY_NAME_RE = /^(?:country|country_?name|country_?code|nation|iso_?country)$/i
export const COUNTRY_SUFFIX_RE = /_country(?:_?(?:name|code))?$/i
/** States that things are in, not places. */
export const NON_GEO_STATE_NAME_RE =
  /status|workflow|(?:order|account|ticket|payment|task|job|run|sync|lifecycle)_?state|fulfillment/i
export const STATE_NAME_RE =
  /^(?:state|state_?code|state_?name|us_?state|province|state_?province|province_?code|province_?name)$/i
export const STATE_SUFFIX_RE =
  /^(?:billing|shipping|customer|store|office|hq|home|mail|mailing|address|geo|ship|bill)_?state(?:_?(?:code|name))?$/i
export const CITY_NAME_RE = /^(?:city|city_?name|town|municipality|metro_?area)$/i
export const CITY_SUFFIX_RE =
  /^(?:billing|shipping|customer|store|office|hq|home|mail|mailing|address|geo|ship|bill)_?city(?:_?name)?$/i
