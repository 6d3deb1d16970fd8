/*
 * Holds the fixed reference data of the manufacturing pack: 16 plants with their locations,
 * capacity and targets, and a list of inspector names. The plant rows feed generated data, while
 * the insights also take their metric owners from the names by position.
 */
import { tableOf } from '@/backend/samples/kit/rows'

/**
 * Values match the headings by position, so a new column needs a value at the same place in every
 * row. The last two headings, in lower camel case, have no column in the Plants table of the
 * schema. They run against each other: the six plants with a risk factor above 1.2 are the same
 * six with a negative offset. State is not unique by itself, since 'MI' appears for both Detroit
 * and Milan.
 */
export const FORGEWORKS_PLANTS = tableOf(
  [
    'PlantID',
    'PlantCode',
    'PlantName',
    'City',
    'State',
    'Country',
    'Region',
    'Latitude',
    'Longitude',
    'CapacityUnitsPerDay',
    'TargetOeePct',
    'AnnualScrapBudget',
    'scrapRiskFactor',
    'oeeOffset',
  ],
  // biome-ignore format: a line for each row
  [
    [1, 'FW-DET', 'Detroit Powertrain Plant', 'Detroit', 'MI', 'United States', 'North America', 42.3314, -83.0458, 2450, 86, 410_000, 1.72, -4.2],
    [2, 'FW-CLB', 'Columbus Precision Works', 'Columbus', 'OH', 'United States', 'North America', 39.9612, -82.9988, 1950, 87.5, 285_000, 1.15, 1.1],
    [3, 'FW-CHI', 'Chicago Stamping Mill', 'Chicago', 'IL', 'United States', 'North America', 41.8781, -87.6298, 2200, 85, 350_000, 1.38, -1.8],
    [4, 'FW-AUS', 'Austin Robotics Assembly', 'Austin', 'TX', 'United States', 'North America', 30.2672, -97.7431, 2100, 89, 240_000, 0.78, 3.4],
    [5, 'FW-PHX', 'Phoenix Sensor Fab', 'Phoenix', 'AZ', 'United States', 'North America', 33.4484, -112.074, 1750, 88.5, 220_000, 0.86, 2.3],
    [6, 'FW-SEA', 'Seattle Aero Actuators', 'Seattle', 'WA', 'United States', 'North America', 47.6062, -122.3321, 1620, 88, 215_000, 0.84, 2.1],
    [7, 'FW-CLT', 'Charlotte Drivetrain Hub', 'Charlotte', 'NC', 'United States', 'North America', 35.2271, -80.8431, 1880, 86.5, 270_000, 1.08, 0.4],
    [8, 'FW-MKE', 'Milwaukee Hydraulics Plant', 'Milwaukee', 'WI', 'United States', 'North America', 43.0389, -87.9065, 1700, 85.5, 295_000, 1.24, -1.1],
    [9, 'FW-MTY', 'Monterrey Heavy Fabrication', 'Monterrey', 'NL', 'Mexico', 'LATAM', 25.6866, -100.3161, 2350, 84.5, 380_000, 1.62, -3.5],
    [10, 'FW-SAO', 'Sao Paulo Gear Foundry', 'Sao Paulo', 'SP', 'Brazil', 'LATAM', -23.5505, -46.6333, 1680, 84, 290_000, 1.28, -2],
    [11, 'FW-MUC', 'Munich Precision Engineering', 'Munich', 'BY', 'Germany', 'EMEA', 48.1351, 11.582, 2150, 90, 255_000, 0.74, 4.1],
    [12, 'FW-MIL', 'Milan Control Systems', 'Milan', 'MI', 'Italy', 'EMEA', 45.4642, 9.19, 1780, 86, 315_000, 1.44, -2.2],
    [13, 'FW-MAN', 'London Automation Works', 'London', 'ENG', 'United Kingdom', 'EMEA', 51.5074, -0.1278, 1650, 87, 245_000, 0.96, 0.8],
    [14, 'FW-TYO', 'Tokyo Mechatronics Plant', 'Tokyo', 'TYO', 'Japan', 'APAC', 35.6762, 139.6503, 2300, 91, 210_000, 0.65, 5],
    [15, 'FW-OSA', 'Osaka Precision Bearings', 'Osaka', 'OSK', 'Japan', 'APAC', 34.6937, 135.5023, 1920, 90, 195_000, 0.72, 3.9],
    [16, 'FW-SEL', 'Seoul Smart Electronics', 'Seoul', 'SE', 'South Korea', 'APAC', 37.5665, 126.978, 2050, 89.5, 230_000, 0.82, 3.2],
  ],
)

/**
 * The const assertion makes this a fixed tuple, so an index past its end is a type error. The
 * scorecard uses positions 0 to 5 as owners, so append new names at the end.
 */
export const MFG_INSPECTORS = [
  'Greta Lindholm',
  'Mateo Arriaga',
  'Haruka Endo',
  'Darnell Whitfield',
  'Ingrid Baumann',
  'Paolo Ferretti',
  'Mina Seo',
  'Walter Kowalski',
  'Beatriz Nogueira',
  'Anil Raman',
  'Colleen Doyle',
  'Tomas Novak',
] as const
