/*
 * Holds the fixed reference data of the HR pack as three small tables: departments, locations and
 * job levels. Capitalized headings match columns of the SQL schema, while lower-case ones such as
 * salaryMean and weight have no column there. Values are matched to headings by position, so a new
 * column needs a value in every row. The weights of each table add up to 100 and can be read as
 * percentages.
 */
import { tableOf } from '@/backend/samples/kit/rows'

/**
 * The budgets add up to 89.2 million and the headcount targets to 630. Engineering's weight of 28
 * equals the centre of the target band that the scorecard sets for its workforce share, so
 * changing one calls for a look at the other.
 */
export const HR_DEPARTMENTS = tableOf(
  ['DepartmentID', 'DepartmentName', 'CostCenter', 'AnnualBudget', 'HeadcountTarget', 'salaryMean', 'weight'],
  [
    [1, 'Engineering', 'CC-100', 28_500_000, 175, 162_000, 28],
    [2, 'Sales', 'CC-200', 16_200_000, 120, 132_000, 20],
    [3, 'Product', 'CC-110', 9_800_000, 62, 156_000, 10],
    [4, 'Customer Success', 'CC-220', 7_400_000, 68, 108_000, 11],
    [5, 'Operations', 'CC-300', 6_100_000, 55, 106_000, 9],
    [6, 'Marketing', 'CC-210', 5_900_000, 46, 124_000, 7],
    [7, 'Finance', 'CC-400', 4_800_000, 34, 138_000, 5],
    [8, 'People & HR', 'CC-410', 3_400_000, 28, 116_000, 4],
    [9, 'IT Security', 'CC-120', 3_900_000, 24, 152_000, 4],
    [10, 'Legal', 'CC-420', 3_200_000, 18, 174_000, 2],
  ],
)

export const HR_LOCATIONS = tableOf(
  ['LocationID', 'LocationName', 'City', 'State', 'Country', 'Region', 'CostOfLaborIndex', 'weight'],
  [
    [1, 'San Francisco HQ', 'San Francisco', 'CA', 'United States', 'West', 1.24, 18],
    [2, 'New York Hub', 'New York', 'NY', 'United States', 'Northeast', 1.22, 16],
    [3, 'Austin Campus', 'Austin', 'TX', 'United States', 'South', 1.02, 13],
    [4, 'Seattle Tech Center', 'Seattle', 'WA', 'United States', 'West', 1.15, 11],
    [5, 'Chicago Loop Office', 'Chicago', 'IL', 'United States', 'Midwest', 1.04, 9],
    [6, 'Boston Innovation Lab', 'Boston', 'MA', 'United States', 'Northeast', 1.16, 7],
    [7, 'Denver Mountain Hub', 'Denver', 'CO', 'United States', 'West', 1.01, 6],
    [8, 'Atlanta Midtown', 'Atlanta', 'GA', 'United States', 'South', 0.96, 5],
    [9, 'London EMEA HQ', 'London', 'ENG', 'United Kingdom', 'EMEA', 1.1, 5],
    [10, 'Toronto North Hub', 'Toronto', 'ON', 'Canada', 'North America', 0.98, 4],
    [11, 'Remote US Distributed', 'Remote', 'US', 'United States', 'Remote', 0.95, 4],
    [12, 'Remote Global Hub', 'Remote', 'INTL', 'Germany', 'EMEA', 0.92, 2],
  ],
)

/**
 * Rows follow the career ladder, not pay: M1 scales salary by 1.24, below the 1.32 of IC4 just
 * above it. The tenure ranges overlap, so a tenure of four years fits IC2 through M2.
 */
export const HR_LEVELS = tableOf(
  ['name', 'salaryScale', 'minTenure', 'maxTenure', 'bonusPct', 'weight'],
  [
    ['IC1', 0.68, 0.2, 2.5, 5, 12],
    ['IC2', 0.86, 0.6, 4.5, 8, 24],
    ['IC3', 1.08, 1.8, 7.5, 12, 26],
    ['IC4', 1.32, 3.2, 10.5, 15, 14],
    ['M1', 1.24, 2.5, 8.5, 15, 11],
    ['M2', 1.48, 4, 11.5, 20, 7],
    ['Director', 1.76, 5.5, 13, 25, 4],
    ['VP', 2.15, 6.5, 14.5, 30, 2],
  ],
)
